/**
 * What is on screen, as plain data: a root of stacks or tabs, modals over it, overlays over everything. Every function
 * answers a new layout; a component that isn't there is an error.
 */

type ScreenProps = Record<string, unknown>;

/** A shown screen: the name under which it is registered, and the id by which others address it. */
export interface ShownScreen {
  id: string;
  name: string;
  props: ScreenProps;
  /** The bar of the tabs makes room for it. */
  hidesTabs?: boolean;
  /** Leaves an overlay; without it, it can't be left. */
  leave?: () => void;
}

interface Tab {
  /** Read out; the bar shows icons alone. */
  title: string;
  icon: string;
  iconSize: number;
  testID: string;
  /** The first is the tab's root. */
  stack: readonly ShownScreen[];
}

export interface Tabs {
  tabs: readonly Tab[];
  selected: number;
}

export interface Modal {
  id: string;
  stack: readonly ShownScreen[];
  /** What lies below shows wherever the modal draws nothing. */
  transparent?: boolean;
}

export interface Layout {
  /** A stack, or tabs with a stack each. */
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

/** Applies a change to the one stack that holds a screen. */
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

/** The stack that holds a screen; an empty one when none does. */
function stackOf({ root, modals }: Layout, id: string): readonly ShownScreen[] {
  const stacks = [
    ...(isTabs(root) ? root.tabs.map(({ stack }) => stack) : [root]),
    ...modals.map(({ stack }) => stack),
  ];
  return stacks.find((stack) => stack.some((screen) => screen.id === id)) ?? [];
}

/** The uppermost screen of the stack that holds this one. */
const topOf = (layout: Layout, id: string) => stackOf(layout, id).at(-1);

/** Pushed twice, as by a double tap, a screen stands once. */
export const push = (layout: Layout, id: string, screen: ShownScreen) =>
  changeStackOf(layout, id, (stack) => (stack.at(-1)?.id === screen.id ? stack : [...stack, screen]));

const modalOf = ({ modals }: Layout, id: string) =>
  modals.find(({ stack }) => stack.some((screen) => screen.id === id));

/** Whether there is something to go back to from a screen of a stack. */
export const canLeave = (layout: Layout, id: string) =>
  modalOf(layout, id) !== undefined || stackOf(layout, id).findIndex((screen) => screen.id === id) > 0;

/** Closes a screen; the first one of a modal takes the modal along. One that is covered, or gone, changes nothing. */
export function leave(layout: Layout, id: string): Layout {
  if (topOf(layout, id)?.id !== id || !canLeave(layout, id)) return layout;
  return modalOf(layout, id)?.stack.length === 1 ? dismissModal(layout, id) : pop(layout, id);
}

const pop = (layout: Layout, id: string) => changeStackOf(layout, id, keepRoot(-1));
/** Back to a screen, from however many above it. */
export const popTo = (layout: Layout, id: string) =>
  changeStackOf(layout, id, (stack) => stack.slice(0, stack.findIndex((screen) => screen.id === id) + 1));
export const popToRoot = (layout: Layout, id: string) => changeStackOf(layout, id, keepRoot(1));

export const showModal = (layout: Layout, modal: Modal): Layout => ({
  ...layout,
  // Shown again under the same id, it takes the place of the one that is there.
  modals: [...layout.modals.filter(({ id }) => id !== modal.id), modal],
});

/** `id` is the modal's own or that of a screen in it. */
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

/** What the back key does when no screen takes it: closes the topmost screen. Null when there is nothing to close. */
export function goBack(layout: Layout): Layout | null {
  const { root, modals, overlays } = layout;
  const stack = modals.at(-1)?.stack ?? rootStack(root);
  const top = stack.at(-1);
  if (overlays.length > 0 || !top) return null;
  if (stack.length > 1) return pop(layout, top.id);
  return modals.length > 0 ? { ...layout, modals: modals.slice(0, -1) } : null;
}

/** The screens that the user sees, the lowest first. A modal hides what is below it unless it is transparent. */
export function visibleScreens({ root, modals, overlays }: Layout): ShownScreen[] {
  const stacks = [{ stack: rootStack(root), transparent: false }, ...modals];
  const lowestSeen = stacks.findLastIndex(({ transparent }) => !transparent);
  return [...stacks.slice(lowestSeen).flatMap(({ stack }) => stack.at(-1) ?? []), ...overlays];
}
