/**
 * Commands that open, close and select screens. A screen's name selects the component that draws it, and its id is used
 * to address it. Commands resolve when the layout has changed, and reject if the screen that they name isn't shown.
 */
import { observedValue } from '../observedValue';
import type { Layout, Modal, ShownScreen } from './layout';
import * as layouts from './layout';

export type { Layout, Modal, ShownScreen, Tabs } from './layout';

export interface ScreenOptions {
  /** Index of the root's tab to select. */
  currentTabIndex?: number;
}

/** Describes a navigation command to the listeners of `onCommand`, which are called before the layout changes. */
export interface Command {
  name: string;
  componentId?: string;
  options?: ScreenOptions;
}

const layout = observedValue<Layout>(layouts.EMPTY_LAYOUT);
const commandListeners = new Set<(command: Command) => void>();

export const currentLayout = layout.get;
export const subscribeLayout = layout.subscribe;

/** Whether the wallet asks for the PIN, to unlock it or to sign. The PIN pad is an overlay and covers every screen. */
export const isPinAsked = () => layout.get().overlays.length > 0;

/** Resolves as soon as the condition holds: at once if it does already. */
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
  for (const listener of [...commandListeners]) listener(command);
  layout.set(next);
}

export const setRoot = (root: Layout['root']) =>
  run({ name: 'setRoot' }, ({ overlays }) => ({ root, modals: [], overlays }));

export const push = (componentId: string, screen: ShownScreen) =>
  run({ name: 'push', componentId }, (current) => layouts.push(current, componentId, screen));

export const popTo = (componentId: string) =>
  run({ name: 'popTo', componentId }, (current) => layouts.popTo(current, componentId));

export const canLeave = (componentId: string) => layouts.canLeave(layout.get(), componentId);
/** Resolves when a screen that was opened above others has been closed, by the user or by the wallet. */
export const whenLeft = (componentId: string) => until(() => !canLeave(componentId));
/** Resolves when no other screen covers this one, or when it has been closed. */
export const whenUncovered = (componentId: string) =>
  until(() => !canLeave(componentId) || layouts.visibleScreens(layout.get()).some(({ id }) => id === componentId));
/** Closes a screen. Does nothing if the screen is already closed or if another one covers it. */
export const leave = (componentId: string) =>
  run({ name: 'leave', componentId }, (current) => layouts.leave(current, componentId));

/** Closes all screens of a stack except the first. Rejects with "Nothing to pop" if there are no others. */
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

/** Returns a function that removes the listener. */
export function onCommand(listener: (command: Command) => void) {
  commandListeners.add(listener);
  return () => void commandListeners.delete(listener);
}

/** Called when the user chooses a tab. */
export const selectTab = (index: number) =>
  run({ name: 'selectTab', options: { currentTabIndex: index } }, (current) => layouts.selectTab(current, index));

type VisibilityListener = (screen: ShownScreen, isVisible: boolean) => void;

const visibilityListeners = new Set<VisibilityListener>();
let visible: ShownScreen[] = [];

/** Called after a layout was drawn, so that new screens are mounted and notified of their own appearance. */
export function reportVisibility(drawn: Layout) {
  const before = visible;
  visible = layouts.visibleScreens(drawn);
  const isIn = (list: ShownScreen[]) => (screen: ShownScreen) => list.some(({ id }) => id === screen.id);
  const changes = [
    ...before.filter((screen) => !isIn(visible)(screen)).map((screen) => [screen, false] as const),
    ...visible.filter((screen) => !isIn(before)(screen)).map((screen) => [screen, true] as const),
  ];
  for (const [screen, hasAppeared] of changes) {
    for (const listener of [...visibilityListeners]) listener(screen, hasAppeared);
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
 * Adds a listener for the back key or button. The newest listener is called first. If it returns true, it has handled
 * the key, and no other is called. Returns a function that removes the listener.
 */
export function addBackListener(listener: () => boolean) {
  backListeners.push(listener);
  return () => {
    const index = backListeners.lastIndexOf(listener);
    if (index >= 0) backListeners.splice(index, 1);
  };
}

/** Handles the back key or button. Returns false if there is nothing to go back to; the app is left then. */
export function handleBack(): boolean {
  if (backListeners.toReversed().some((listener) => listener())) return true;
  const next = layouts.goBack(layout.get());
  if (next) run({ name: 'back' }, () => next);
  return next !== null;
}
