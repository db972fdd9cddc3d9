/**
 * Shows screens. A screen has a name, by which it is drawn, and is shown under an id, by which it is addressed. Commands
 * answer when the new layout stands, and fail when what they name isn't shown.
 */
import { observedValue } from '../observedValue';
import type { Layout, Modal, ShownScreen } from './layout';
import * as layouts from './layout';

export type { Layout, Modal, ShownScreen, Tabs } from './layout';

export interface ScreenOptions {
  /** Selects a tab of the root. */
  currentTabIndex?: number;
}

/** Every command is told to the listeners before it is carried out. */
export interface Command {
  name: string;
  componentId?: string;
  options?: ScreenOptions;
}

const layout = observedValue<Layout>(layouts.EMPTY_LAYOUT);
const commandListeners = new Set<(command: Command) => void>();

export const currentLayout = layout.get;
export const subscribeLayout = layout.subscribe;

/** By the lock or for a signature: that covers every screen. */
export const isPinAsked = () => layout.get().overlays.length > 0;

/** Answers at once when it is so already. */
const until = (isSo: () => boolean) =>
  new Promise<void>((resolve) => {
    const look = () => {
      if (!isSo()) return;
      end();
      resolve();
    };
    const end = layout.subscribe(look);
    look();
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
/** Of a screen over others: once it is gone, whoever has closed it. */
export const whenLeft = (componentId: string) => until(() => !canLeave(componentId));
/** Nothing happens when the screen is gone, or when another one lies on it. */
export const leave = (componentId: string) =>
  run({ name: 'leave', componentId }, (current) => layouts.leave(current, componentId));

/** Fails with "Nothing to pop" when the stack holds only its root. */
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

/** Answers the function that ends the subscription. */
export function onCommand(listener: (command: Command) => void) {
  commandListeners.add(listener);
  return () => void commandListeners.delete(listener);
}

/** The user chose a tab. */
export const selectTab = (index: number) =>
  run({ name: 'selectTab', options: { currentTabIndex: index } }, (current) => layouts.selectTab(current, index));

type VisibilityListener = (screen: ShownScreen, isVisible: boolean) => void;

const visibilityListeners = new Set<VisibilityListener>();
let visible: ShownScreen[] = [];

/** Called by the view once a layout is drawn, so that a new screen hears of its own appearance. */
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

/** Hears every screen that appears or disappears. Answers the function that ends the subscription. */
export function onVisibilityChange(listener: VisibilityListener) {
  visibilityListeners.add(listener);
  return () => void visibilityListeners.delete(listener);
}

const backListeners: (() => boolean)[] = [];

/**
 * The newest listener hears the back key or button first and answers whether it took it. Answers the function that ends
 * the subscription.
 */
export function addBackListener(listener: () => boolean) {
  backListeners.push(listener);
  return () => {
    const index = backListeners.lastIndexOf(listener);
    if (index >= 0) backListeners.splice(index, 1);
  };
}

/** False when there is nothing to go back from: the wallet is left then. */
export function handleBack(): boolean {
  if (backListeners.toReversed().some((listener) => listener())) return true;
  const next = layouts.goBack(layout.get());
  if (next) run({ name: 'back' }, () => next);
  return next !== null;
}
