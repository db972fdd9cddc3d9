/**
 * The screens on the display, as plain data: a root, modals above it, and overlays above everything. Functions return a
 * new layout. They throw if the screen or modal that they should change isn't shown.
 */

type ScreenProps = Record<string, unknown>;

/** A screen on the display. `name` selects the component that draws it, and `id` is used to address it. */
export interface ShownScreen {
  id: string;
  name: string;
  props: ScreenProps;
  /** Whether the tab bar is hidden while this is the topmost screen. */
  hidesTabs?: boolean;
  /** Closes the overlay when the user goes back. Without it, the user can't close the overlay. */
  leave?: () => void;
}

interface Tab {
  /** Read out by screen readers, because the tab bar shows icons only. */
  title: string;
  icon: string;
  iconSize: number;
  testID: string;
  /** The tab's screens. The first one is its root. */
  stack: readonly ShownScreen[];
}

export interface Tabs {
  tabs: readonly Tab[];
  selected: number;
}

export interface Modal {
  id: string;
  stack: readonly ShownScreen[];
  /** Whether the screens below stay visible wherever the modal draws nothing. */
  transparent?: boolean;
}

export interface Layout {
  /** Either one stack of screens, or tabs with a stack each. */
  root: readonly ShownScreen[] | Tabs;
  modals: readonly Modal[];
  overlays: readonly ShownScreen[];
}

export const EMPTY_LAYOUT: Layout = { root: [], modals: [], overlays: [] };

const isTabs = (root: Layout['root']): root is Tabs => 'tabs' in root;

/** Applies a change to every stack. */
function mapStacks(layout: Layout, change: (stack: readonly ShownScreen[]) => readonly ShownScreen[]): Layout {
  const { root, modals, overlays } = layout;
  return {
    root: isTabs(root)
      ? { ...root, tabs: root.tabs.map((tab) => ({ ...tab, stack: change(tab.stack) })) }
      : change(root),
    modals: modals.map((modal) => ({ ...modal, stack: change(modal.stack) })),
    overlays,
  };
}

/** Applies a change to the stack that contains the screen with this id. Throws if there is none. */
function changeStackOf(layout: Layout, id: string, change: (stack: readonly ShownScreen[]) => readonly ShownScreen[]) {
  let isFound = false;
  const changed = mapStacks(layout, (stack) => {
    if (!stack.some((screen) => screen.id === id)) return stack;
    isFound = true;
    return change(stack);
  });
  if (!isFound) throw new Error(`No screen is shown as ${id}`);
  return changed;
}

const keepRoot = (kept: number) => (stack: readonly ShownScreen[]) => {
  if (stack.length < 2) throw new Error('Nothing to pop');
  return stack.slice(0, kept);
};

/** Returns the stack that contains the screen with this id, or an empty one. */
function stackOf({ root, modals }: Layout, id: string): readonly ShownScreen[] {
  const stacks = [
    ...(isTabs(root) ? root.tabs.map(({ stack }) => stack) : [root]),
    ...modals.map(({ stack }) => stack),
  ];
  return stacks.find((stack) => stack.some((screen) => screen.id === id)) ?? [];
}

/** Returns the topmost screen of the stack that contains the screen with this id. */
const topOf = (layout: Layout, id: string) => stackOf(layout, id).at(-1);

/**
 * Opens a screen above the one with this id. Changes nothing if the new screen is already on top, as after a double
 * tap.
 */
export const push = (layout: Layout, id: string, screen: ShownScreen) =>
  changeStackOf(layout, id, (stack) => (stack.at(-1)?.id === screen.id ? stack : [...stack, screen]));

const modalOf = ({ modals }: Layout, id: string) =>
  modals.find(({ stack }) => stack.some((screen) => screen.id === id));

/** Whether a screen can be closed: it is in a modal, or isn't the first one of its stack. */
export const canLeave = (layout: Layout, id: string) =>
  modalOf(layout, id) !== undefined || stackOf(layout, id).findIndex((screen) => screen.id === id) > 0;

/**
 * Closes a screen, and with the only screen of a modal the modal itself. Changes nothing if the screen is already
 * closed or if another one covers it.
 */
export function leave(layout: Layout, id: string): Layout {
  if (topOf(layout, id)?.id !== id || !canLeave(layout, id)) return layout;
  return modalOf(layout, id)?.stack.length === 1 ? dismissModal(layout, id) : pop(layout, id);
}

const pop = (layout: Layout, id: string) => changeStackOf(layout, id, keepRoot(-1));
/** Closes all screens above the one with this id. */
export const popTo = (layout: Layout, id: string) =>
  changeStackOf(layout, id, (stack) => stack.slice(0, stack.findIndex((screen) => screen.id === id) + 1));
export const popToRoot = (layout: Layout, id: string) => changeStackOf(layout, id, keepRoot(1));

export const showModal = (layout: Layout, modal: Modal): Layout => ({
  ...layout,
  // Replaces a modal that is already shown under the same id.
  modals: [...layout.modals.filter(({ id }) => id !== modal.id), modal],
});

/** Closes a modal. `id` is the modal's own id or that of a screen in it. */
export function dismissModal(layout: Layout, id: string): Layout {
  const modals = layout.modals.filter((modal) => modal.id !== id && !modal.stack.some((screen) => screen.id === id));
  if (modals.length === layout.modals.length) throw new Error(`No modal is shown as ${id}`);
  return { ...layout, modals };
}

export const showOverlay = (layout: Layout, overlay: ShownScreen): Layout => ({
  ...layout,
  overlays: [...layout.overlays.filter(({ id }) => id !== overlay.id), overlay],
});

export function dismissOverlay(layout: Layout, id: string): Layout {
  const overlays = layout.overlays.filter((overlay) => overlay.id !== id);
  if (overlays.length === layout.overlays.length) throw new Error(`No overlay is shown as ${id}`);
  return { ...layout, overlays };
}

export const selectTab = (layout: Layout, selected: number): Layout =>
  isTabs(layout.root) ? { ...layout, root: { ...layout.root, selected } } : layout;

const rootStack = (root: Layout['root']) => (isTabs(root) ? (root.tabs[root.selected]?.stack ?? []) : root);

/**
 * Closes the topmost screen after a press of the back key that no screen has handled. Returns null if there is nothing
 * to close.
 */
export function goBack(layout: Layout): Layout | null {
  const { root, modals, overlays } = layout;
  const stack = modals.at(-1)?.stack ?? rootStack(root);
  const top = stack.at(-1);
  if (overlays.length > 0 || !top) return null;
  if (stack.length > 1) return pop(layout, top.id);
  return modals.length > 0 ? { ...layout, modals: modals.slice(0, -1) } : null;
}

/**
 * Returns the screens that the user sees, from the lowest to the topmost. A modal hides the screens below it unless it
 * is transparent.
 */
export function visibleScreens({ root, modals, overlays }: Layout): ShownScreen[] {
  const stacks = [{ stack: rootStack(root), transparent: false }, ...modals];
  const lowestSeen = stacks.findLastIndex(({ transparent }) => !transparent);
  return [...stacks.slice(lowestSeen).flatMap(({ stack }) => stack.at(-1) ?? []), ...overlays];
}
