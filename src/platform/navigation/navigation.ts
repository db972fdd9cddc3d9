/**
 * Commands that open, close and select screens. A screen is identified by its id, `componentId`. Each command resolves
 * when the layout has changed, and rejects if that screen isn't open.
 */
import { observedValue } from '../observedValue';
import type { Layout, Modal, ShownScreen } from './layout';
import * as layouts from './layout';

export type { Layout, Modal, ShownScreen, Tabs } from './layout';

export interface ScreenOptions {
  /** Index of the tab to select. */
  currentTabIndex?: number;
}

/** Describes a navigation command. Listeners of `onCommand` receive it before the layout changes. */
export interface Command {
  name: string;
  componentId?: string;
  options?: ScreenOptions;
}

const layout = observedValue<Layout>(layouts.EMPTY_LAYOUT);
const commandListeners = new Set<(command: Command) => void>();

export const currentLayout = layout.get;
export const subscribeLayout = layout.subscribe;

/**
 * Whether the user has to enter the PIN, to unlock the wallet or to sign. The PIN pad is the only kind of overlay, and
 * covers all screens.
 */
export const isPinAsked = () => layout.get().overlays.length > 0;

/** Resolves when the condition holds, immediately if it already does. Checks it after each change of the layout. */
const until = (condition: () => boolean) =>
  new Promise<void>((resolve) => {
    const check = () => {
      if (!condition()) return;
      end();
      resolve();
    };
    const end = layout.subscribe(check);
    check();
  });

export const whenUnlocked = () => until(() => !isPinAsked());

async function run(command: Command, change: (current: Layout) => Layout) {
  const next = change(layout.get());
  for (const listener of commandListeners) listener(command);
  layout.set(next);
}

export const setRoot = (root: Layout['root']) =>
  run({ name: 'setRoot' }, ({ overlays }) => ({ root, modals: [], overlays }));

export const push = (componentId: string, screen: ShownScreen) =>
  run({ name: 'push', componentId }, (current) => layouts.push(current, componentId, screen));

export const popTo = (componentId: string) =>
  run({ name: 'popTo', componentId }, (current) => layouts.popTo(current, componentId));

export const canLeave = (componentId: string) => layouts.canLeave(layout.get(), componentId);
/** Resolves when the screen has been closed, by the user or by the wallet. */
export const whenLeft = (componentId: string) => until(() => !canLeave(componentId));
/** Resolves when no other screen covers the screen with this id, or when it has been closed. */
export const whenUncovered = (componentId: string) =>
  until(() => !canLeave(componentId) || layouts.visibleScreens(layout.get()).some(({ id }) => id === componentId));
/** Closes a screen. Does nothing if the screen is already closed or if another screen of its stack covers it. */
export const leave = (componentId: string) =>
  run({ name: 'leave', componentId }, (current) => layouts.leave(current, componentId));

/** Closes all screens of a stack except the first. Rejects with "Nothing to pop" if the stack has only one screen. */
export const popToRoot = (componentId: string) =>
  run({ name: 'popToRoot', componentId }, (current) => layouts.popToRoot(current, componentId));

export const showModal = (modal: Modal) =>
  run({ name: 'showModal', componentId: modal.id }, (current) => layouts.showModal(current, modal));

export const dismissModal = (componentId: string) =>
  run({ name: 'dismissModal', componentId }, (current) => layouts.dismissModal(current, componentId));

export const dismissAllModals = () => run({ name: 'dismissAllModals' }, (current) => ({ ...current, modals: [] }));

export const showOverlay = (overlay: ShownScreen) =>
  run({ name: 'showOverlay', componentId: overlay.id }, (current) => layouts.showOverlay(current, overlay));

export const dismissOverlay = (componentId: string) =>
  run({ name: 'dismissOverlay', componentId }, (current) => layouts.dismissOverlay(current, componentId));

export const mergeOptions = (componentId: string, options: ScreenOptions) =>
  run({ name: 'mergeOptions', componentId, options }, (current) =>
    options.currentTabIndex === undefined ? current : layouts.selectTab(current, options.currentTabIndex),
  );

/** Adds a listener for all navigation commands. Returns a function that removes the listener. */
export function onCommand(listener: (command: Command) => void) {
  commandListeners.add(listener);
  return () => void commandListeners.delete(listener);
}

/** Selects a tab. Called when the user taps it. */
export const selectTab = (index: number) =>
  run({ name: 'selectTab', options: { currentTabIndex: index } }, (current) => layouts.selectTab(current, index));

type VisibilityListener = (screen: ShownScreen, isVisible: boolean) => void;

const visibilityListeners = new Set<VisibilityListener>();
let visible: ShownScreen[] = [];

/**
 * Notifies the listeners of screens that have appeared or disappeared. Called after the layout was drawn, when new
 * screens are already mounted and can be notified of their own appearance.
 */
export function reportVisibility(drawn: Layout) {
  const before = visible;
  visible = layouts.visibleScreens(drawn);
  const isIn = (list: ShownScreen[]) => (screen: ShownScreen) => list.some(({ id }) => id === screen.id);
  const changes = [
    ...before.filter((screen) => !isIn(visible)(screen)).map((screen) => [screen, false] as const),
    ...visible.filter((screen) => !isIn(before)(screen)).map((screen) => [screen, true] as const),
  ];
  for (const [screen, hasAppeared] of changes) {
    for (const listener of visibilityListeners) listener(screen, hasAppeared);
  }
}

export const isVisible = (componentId: string) => visible.some(({ id }) => id === componentId);

/** Calls the listener for every screen that appears or disappears. Returns a function that removes the listener. */
export function onVisibilityChange(listener: VisibilityListener) {
  visibilityListeners.add(listener);
  return () => void visibilityListeners.delete(listener);
}

const backListeners: (() => boolean)[] = [];

/**
 * Adds a listener for the phone's back key and the browser's back button. The newest listener is called first. If a
 * listener returns true, it has handled the key, and the older ones aren't called. Returns a function that removes the
 * listener.
 */
export function addBackListener(listener: () => boolean) {
  backListeners.push(listener);
  return () => {
    const index = backListeners.lastIndexOf(listener);
    if (index >= 0) backListeners.splice(index, 1);
  };
}

/**
 * Handles the phone's back key or the browser's back button. Returns false if no listener has handled it and no screen
 * can be closed. Then the system closes or leaves the wallet.
 */
export function handleBack(): boolean {
  if (backListeners.toReversed().some((listener) => listener())) return true;
  const next = layouts.goBack(layout.get());
  if (next) void run({ name: 'back' }, () => next);
  return next !== null;
}
