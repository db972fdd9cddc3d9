/**
 * How a screen is reached: `open` shows it over the others, `push` puts it on the stack of the screen that asks.
 *
 *     open('send', { address });
 *     push(componentId, 'SwapFinishScreen', { result });
 *
 * The names are those of the table in src/app/screens.ts, the properties those of the screen's own component.
 */
import type { ReactNode } from 'react';
import type { screens } from '@/app/screens';
import { appManifest } from '@/config/manifest';
import * as navigation from '@/platform/navigation/navigation';
import { onTappable } from '@/platform/navigation/TapGuard';
import { onceInAWhile } from '@/utils/onceInAWhile';

type Way = 'root' | 'tab' | 'pushed' | 'modal' | 'stackModal' | 'overlay';

/** A line of the table. */
export interface ScreenEntry {
  /** The ways in which it may be shown. A modal is the screen alone, on a `stackModal` further ones can be pushed. */
  as: Way | readonly Way[];
  /** Its file, whose default export is the screen. */
  load: () => Promise<{ default: (props: never) => ReactNode }>;
  /** Else it stands within the part of the display that nothing covers, under the maker's message if there is one. */
  ownsDisplay?: true;
  /** Shows before anything of the wallet is loaded, and does without its store. */
  isFirst?: true;
  /** The bar of the tabs makes room for it. */
  hidesTabs?: true;
  /** As a modal: what lies below shows wherever it draws nothing. */
  isTransparent?: true;
}

/** What every screen gets, whoever shows it. */
export interface ScreenProps {
  /** By which it is addressed: one name can be shown twice. */
  componentId: string;
  /** Closes this screen. Nothing happens when it is gone, or when another one lies on it. */
  goBack: () => Promise<void>;
}

type Screens = typeof screens;
export type ScreenName = keyof Screens;

type PropsOf<Name extends ScreenName> = Parameters<Awaited<ReturnType<Screens[Name]['load']>>['default']>[0];
type WithoutOwn<Props> = Props extends unknown ? Omit<Props, keyof ScreenProps> : never;
/** What the one who shows a screen has to give. */
export type ScreenOptions<Name extends ScreenName> = WithoutOwn<PropsOf<Name>>;
type Given<Name extends ScreenName> =
  object extends ScreenOptions<Name> ? [options?: ScreenOptions<Name>] : [options: ScreenOptions<Name>];

type WaysOf<Name extends ScreenName> = Screens[Name]['as'] extends readonly (infer Each)[] ? Each : Screens[Name]['as'];
type ShownAs<Asked extends Way> = {
  [Name in ScreenName]: Extract<WaysOf<Name>, Asked> extends never ? never : Name;
}[ScreenName];

let table: Readonly<Record<string, ScreenEntry>> = {};

/** The table stands above the screens: the app hands it down at its start. */
export const setScreens = (given: typeof table) => {
  table = given;
};

/** A screen as the layout holds it. */
export const screenAs = <Asked extends Way, Name extends ShownAs<Asked>>(
  _way: Asked,
  id: string,
  name: Name,
  ...[options]: Given<Name>
): navigation.ShownScreen => ({ id, name, props: { ...options }, hidesTabs: table[name]?.hidesTabs });

const registeredId = (name: ScreenName) => `${appManifest.name}.${name}`;
/** Under which a screen stands on a stack. */
export const idOnStack = (name: ScreenName) => `Component-${registeredId(name)}`;

/** Of a screen that stands alone over the others. */
export const idOfModal = (name: ScreenName) => `${registeredId(name)}.modal`;

/** Each kind has its own wait: the second tap of a double tap opens nothing. */
const showModal = onceInAWhile(navigation.showModal);
const showStackModal = onceInAWhile(navigation.showModal);
// What is tapped on the new screen is meant, however soon it comes.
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

/** Puts a screen on top of the stack that holds the component. */
export const push = <Name extends ShownAs<'pushed'>>(componentId: string, name: Name, ...given: Given<Name>) =>
  navigation.push(componentId, screenAs('pushed', idOnStack(name), name, ...given));
