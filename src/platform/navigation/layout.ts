/**
 * The layout: which screens are open, as plain data. The root is at the bottom. Above it are the modals, each with its
 * own stack of screens, and on top the overlays, in which the user enters the PIN. A stack shows only its last screen.
 * The functions in this file return a changed copy of the layout. They throw if the layout doesn't contain the screen
 * or modal to be changed.
 */

type ScreenProps = Record<string, unknown>;

/**
 * An open screen. `name` selects the component that draws the screen, and `id` identifies this screen in navigation
 * commands.
 */
export interface ShownScreen {
  id: string;
  name: string;
  props: ScreenProps;
  /** Whether the tab bar is hidden while this screen is the last one of the selected tab. */
  hidesTabs?: boolean;
  /**
   * Only for screens shown as an overlay: closes the overlay when the user goes back. If missing, the user can't close
   * the overlay.
   */
  leave?: () => void;
}

interface Tab {
  /** Read aloud by screen readers, because the tab bar shows only icons. */
  title: string;
  icon: string;
  iconSize: number;
  testID: string;
  /** The open screens of this tab. The first one can't be closed. */
  stack: readonly ShownScreen[];
}

export interface Tabs {
  tabs: readonly Tab[];
  selected: number;
}

export interface Modal {
  id: string;
  stack: readonly ShownScreen[];
  /** Whether the screens below remain visible where the modal draws nothing. */
  transparent?: boolean;
}

export interface Layout {
  /** Either one stack of screens, or several tabs with a stack each. */
  root: readonly ShownScreen[] | Tabs;
  modals: readonly Modal[];
  overlays: readonly ShownScreen[];
}

export const EMPTY_LAYOUT: Layout = { root: [], modals: [], overlays: [] };

const isTabs = (root: Layout['root']): root is Tabs => 'tabs' in root;

/** Returns the layout with `change` applied to every stack of the root and of the modals. */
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

/**
 * Returns the layout with `change` applied to the stack that contains the screen with this id. Throws if no stack
 * contains it.
 */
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

/** Returns the last screen of the stack that contains the screen with this id. */
const topOf = (layout: Layout, id: string) => stackOf(layout, id).at(-1);

/**
 * Opens a screen above the screen with this id. Changes nothing if the new screen is already open there, for example
 * after a double tap.
 */
export const push = (layout: Layout, id: string, screen: ShownScreen) =>
  changeStackOf(layout, id, (stack) => (stack.at(-1)?.id === screen.id ? stack : [...stack, screen]));

const modalOf = ({ modals }: Layout, id: string) =>
  modals.find(({ stack }) => stack.some((screen) => screen.id === id));

/** Whether a screen can be closed. Only the first screen of the root or of a tab can't. */
export const canLeave = (layout: Layout, id: string) =>
  modalOf(layout, id) !== undefined || stackOf(layout, id).findIndex((screen) => screen.id === id) > 0;

/**
 * Closes a screen. If the screen is the only one of a modal, closes the modal. Changes nothing if the screen is already
 * closed or isn't the last one of its stack.
 */
export function leave(layout: Layout, id: string): Layout {
  if (topOf(layout, id)?.id !== id || !canLeave(layout, id)) return layout;
  return modalOf(layout, id)?.stack.length === 1 ? dismissModal(layout, id) : pop(layout, id);
}

const pop = (layout: Layout, id: string) => changeStackOf(layout, id, keepRoot(-1));
/** Closes all screens that were opened above the screen with this id. */
export const popTo = (layout: Layout, id: string) =>
  changeStackOf(layout, id, (stack) => stack.slice(0, stack.findIndex((screen) => screen.id === id) + 1));
export const popToRoot = (layout: Layout, id: string) => changeStackOf(layout, id, keepRoot(1));

export const showModal = (layout: Layout, modal: Modal): Layout => ({
  ...layout,
  // Replaces a modal with the same id if one is open.
  modals: [...layout.modals.filter(({ id }) => id !== modal.id), modal],
});

/** Closes a modal. `id` is the id of the modal or of a screen in it. */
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
 * Closes the topmost screen. Called when the user goes back and no listener has handled it. Returns null if no screen
 * can be closed, or if an overlay is open.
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
 * Returns the visible screens, from the lowest to the topmost. A modal hides the screens below it unless it is
 * transparent. Screens below an overlay still count as visible.
 */
export function visibleScreens({ root, modals, overlays }: Layout): ShownScreen[] {
  const stacks = [{ stack: rootStack(root), transparent: false }, ...modals];
  const lowestSeen = stacks.findLastIndex(({ transparent }) => !transparent);
  return [...stacks.slice(lowestSeen).flatMap(({ stack }) => stack.at(-1) ?? []), ...overlays];
}
