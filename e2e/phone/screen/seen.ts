/**
 * Finds the views that a user can see and touch. Each view is given as its path: a list that begins with the outermost
 * view around it and ends with the view itself.
 */
import { isField, isText, type View } from '../native/viewManager';

export type Path = readonly View[];

export const last = (path: Path) => path.at(-1) as View;

export const isModal = ({ type }: View) => /ModalHostView/.test(type);
/**
 * Returns whether the view is an overlay, which covers everything that was open when it appeared. The wallet asks for
 * the PIN in an overlay.
 */
export const isOverlay = ({ type }: View) => type === 'RNSFullWindowOverlay';
const isHidden = ({ props }: View) => props.display === 'none' || props.visible === false;
/** Returns whether the app hides the view from screen readers, as it does with everything that is covered. */
const isCovered = ({ props }: View) =>
  props.accessibilityElementsHidden === true || props.importantForAccessibility === 'no-hide-descendants';

/**
 * Returns the children that the phone draws. In a stack of screens, these are the topmost opaque screen and the
 * transparent ones above it.
 */
export function drawnChildren({ type, children }: View) {
  if (type !== 'RNSScreenStack') return children;
  const isSeeThrough = (screen: View) => /transparent/i.test(String(screen.props.stackPresentation));
  const lowest = children.findLastIndex((screen) => !isSeeThrough(screen));
  return children.slice(Math.max(lowest, 0));
}

function collect(view: View, above: Path, found: Path[]) {
  if (isHidden(view) || isCovered(view)) return;
  const path = [...above, view];
  found.push(path);
  for (const child of drawnChildren(view)) collect(child, path, found);
}

/**
 * Returns all views that the user can reach, from the bottom layer to the top one. If a modal window or an overlay is
 * open, only the views in the topmost one can be reached.
 */
export function reachable(roots: readonly View[]): Path[] {
  const all: Path[] = [];
  for (const root of roots) collect(root, [], all);
  const windows = all.filter((path) => isOverlay(last(path)) || isModal(last(path)));
  const top = windows.findLast((path) => last(path).children.length > 0);
  return top ? all.filter((path) => path.includes(last(top))) : all;
}

export const isPressable = (path: Path) =>
  last(path).props.pointerEvents !== 'box-none' &&
  !path.some(({ props }) => props.pointerEvents === 'none' || props.accessibilityState?.disabled);

export const textOf = (view: View): string =>
  view.type === 'RCTRawText' ? (view.props.text ?? '') : view.children.map(textOf).join('');

/** Returns the texts on the screen. Texts in fields are enclosed in brackets. */
export function textsOf(paths: readonly Path[]): string[] {
  const texts = paths.map((path) => {
    const view = last(path);
    const { text, placeholder } = view.props;
    if (isField(view)) return text || placeholder ? `[${text || placeholder}]` : '';
    return isText(view) && !path.slice(0, -1).some(isText) ? textOf(view) : '';
  });
  return texts.filter(Boolean);
}
