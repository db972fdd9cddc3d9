/** What of the views a person sees and can touch. A view comes as its path: itself last, before it all that hold it. */
import { isField, isText, type View } from '../native/viewManager';

export type Path = readonly View[];

export const last = (path: Path) => path.at(-1) as View;

export const isModal = ({ type }: View) => /ModalHostView/.test(type);
/** It stands before whatever was there when it came. */
export const isOverlay = ({ type }: View) => type === 'RNSFullWindowOverlay';
const isHidden = ({ props }: View) => props.display === 'none' || props.visible === false;
/** Whoever can't see is not led there either. */
const isCovered = ({ props }: View) =>
  props.accessibilityElementsHidden === true || props.importantForAccessibility === 'no-hide-descendants';

/** Of a stack of screens only those are drawn that the uppermost leaves visible. */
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

/** All that can be reached, from the lowest to the uppermost. What has a window of its own stands before the rest. */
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

/** The texts on the screen; those in fields stand in brackets. */
export function textsOf(paths: readonly Path[]): string[] {
  const texts = paths.map((path) => {
    const view = last(path);
    const { text, placeholder } = view.props;
    if (isField(view)) return text || placeholder ? `[${text || placeholder}]` : '';
    return isText(view) && !path.slice(0, -1).some(isText) ? textOf(view) : '';
  });
  return texts.filter(Boolean);
}
