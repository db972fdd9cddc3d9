/**
 * Shows screens: `open` shows one over all others, `push` puts one on the stack of the screen that calls it.
 *
 *     open('send', { address });
 *     push(componentId, 'SwapFinishScreen', { result });
 *
 * The names come from the table in src/app/screens.ts. The properties are those of the screen's component.
 */
import type { ReactNode } from 'react';
import type { screens } from '@/app/screens';
import { appManifest } from '@/config/manifest';
import * as navigation from '@/platform/navigation/navigation';
import { onTappable } from '@/platform/navigation/TapGuard';
import { ignoreDoubleTaps } from '@/utils/ignoreDoubleTaps';

type Way = 'root' | 'tab' | 'pushed' | 'modal' | 'stackModal' | 'overlay';

/** An entry in the table of screens (src/app/screens.ts). */
export interface ScreenEntry {
  /**
   * The ways in which the screen can be shown. A `modal` is a single screen; a `stackModal` begins a stack on which
   * further screens can be pushed.
   */
  as: Way | readonly Way[];
  /** Loads the screen's file. Its default export is the component. */
  load: () => Promise<{ default: (props: never) => ReactNode }>;
  /**
   * The screen uses the whole display. Other screens leave out the areas of the camera and the system bars, and show
   * the status message from the company behind the wallet at the top, if there is one.
   */
  ownsDisplay?: true;
  /** The screen can be shown before the Redux store is loaded, and doesn't use it. */
  isFirst?: true;
  /** The tab bar is hidden while this screen is shown. */
  hidesTabs?: true;
  /** Only for modals: the screen below stays visible where this one draws nothing. */
  isTransparent?: true;
}

/** Properties that every screen gets from the navigation. */
export interface ScreenProps {
  /** Id of this instance of the screen, because the same screen can be open more than once. */
  componentId: string;
  /** Closes this screen. Does nothing if it is already closed, or if another screen is above it. */
  goBack: () => Promise<void>;
}

type Screens = typeof screens;
export type ScreenName = keyof Screens;

type PropsOf<Name extends ScreenName> = Parameters<Awaited<ReturnType<Screens[Name]['load']>>['default']>[0];
type WithoutOwn<Props> = Props extends unknown ? Omit<Props, keyof ScreenProps> : never;
/** The properties that the caller of `open` or `push` must give: all except those from the navigation. */
export type ScreenOptions<Name extends ScreenName> = WithoutOwn<PropsOf<Name>>;
type Given<Name extends ScreenName> =
  object extends ScreenOptions<Name> ? [options?: ScreenOptions<Name>] : [options: ScreenOptions<Name>];

type WaysOf<Name extends ScreenName> = Screens[Name]['as'] extends readonly (infer Each)[] ? Each : Screens[Name]['as'];
type ShownAs<Asked extends Way> = {
  [Name in ScreenName]: Extract<WaysOf<Name>, Asked> extends never ? never : Name;
}[ScreenName];

let table: Readonly<Record<string, ScreenEntry>> = {};

/**
 * Sets the table of screens. The app does this at its start, because this module can't import the table: the screens in
 * it import this module.
 */
export const setScreens = (given: typeof table) => {
  table = given;
};

/** Returns a screen in the form that the navigation functions in `src/platform` take. */
export const screenAs = <Asked extends Way, Name extends ShownAs<Asked>>(
  _way: Asked,
  id: string,
  name: Name,
  ...[options]: Given<Name>
): navigation.ShownScreen => ({ id, name, props: { ...options }, hidesTabs: table[name]?.hidesTabs });

const registeredId = (name: ScreenName) => `${appManifest.name}.${name}`;
/** Id of a screen that is part of a stack. */
export const idOnStack = (name: ScreenName) => `Component-${registeredId(name)}`;

/** Id of a screen that is shown as a single modal. */
export const idOfModal = (name: ScreenName) => `${registeredId(name)}.modal`;

/**
 * `showModal` and `showStackModal` each ignore a repeated call shortly after the previous one, so that a double tap
 * doesn't open two screens. A call of one doesn't block the other.
 */
const showModal = ignoreDoubleTaps(navigation.showModal);
const showStackModal = ignoreDoubleTaps(navigation.showModal);
// A new screen ignores taps for a moment, so that the second tap of a double tap doesn't land on it. As soon as the
// screen accepts taps, the waiting times end, because a tap may then open the next screen at once.
onTappable(() => {
  showModal.endWait();
  showStackModal.endWait();
});

/** Shows a screen over the others. */
export function open<Name extends ShownAs<'modal' | 'stackModal'>>(name: Name, ...[options]: Given<Name>) {
  const { as, isTransparent: transparent } = table[name] as ScreenEntry;
  const show = (id: string) => [{ id, name, props: { ...options } }];
  const id = registeredId(name);
  if (as.includes('stackModal')) showStackModal({ id: `${id}.stackModal`, transparent, stack: show(idOnStack(name)) });
  else showModal({ id: idOfModal(name), transparent, stack: show(idOfModal(name)) });
}

/** Puts a screen on top of the stack that contains the screen `componentId`. */
export const push = <Name extends ShownAs<'pushed'>>(componentId: string, name: Name, ...given: Given<Name>) =>
  navigation.push(componentId, screenAs('pushed', idOnStack(name), name, ...given));
