/**
 * Computes the position and size of each view with Yoga, the layout engine that phones use, too. The sizes of texts are
 * estimates.
 */
import Yoga, { Direction, MeasureMode, type Node } from 'yoga-layout';
import type { Device } from '../device';
import { type Frame, isField, isText, type Props, type View } from '../native/viewManager';
import { isModal, textOf } from './seen';
import { applyStyle } from './style';

const FONT_SIZE = 14;
const LINE = 1.2;
const LETTER = 0.55;

/**
 * Returns a numeric property of a text. If the text doesn't have it, returns that of the first nested text that does.
 */
function findNumber(view: View, name: string): number | undefined {
  const value = view.props[name];
  return typeof value === 'number' ? value : view.children.map((part) => findNumber(part, name)).find(Boolean);
}

/** Returns the factor by which a text is enlarged because of the user's text size. */
function growthOf({ props }: View, textScale: number) {
  const most = Number(props.maxFontSizeMultiplier) || Number.POSITIVE_INFINITY;
  return props.allowFontScaling === false ? 1 : Math.min(textScale, most);
}

function sizeOfText(view: View, limit: number, textScale: number) {
  const growth = growthOf(view, textScale);
  const size = (findNumber(view, 'fontSize') ?? FONT_SIZE) * growth;
  const ownHeight = findNumber(view, 'lineHeight');
  const height = ownHeight ? ownHeight * growth : size * LINE;
  const widths = textOf(view)
    .split('\n')
    .map((line) => line.length * size * LETTER);
  const lines = widths.reduce((sum, width) => sum + Math.max(1, Math.ceil(width / limit)), 0);
  const most = Number(view.props.numberOfLines) || Number.POSITIVE_INFINITY;
  return { width: Math.min(limit, Math.max(...widths)), height: Math.min(lines, most) * height };
}

function sizeOfField(view: View, limit: number, textScale: number) {
  const { props } = view;
  const lines = props.multiline ? Number(props.numberOfLines) || 1 : 1;
  return {
    width: Number.isFinite(limit) ? limit : FONT_SIZE,
    height: (Number(props.fontSize) || FONT_SIZE) * growthOf(view, textScale) * LINE * lines,
  };
}

/** Position on the screen. `local` is the position within the parent view. */
export interface Place extends Frame {
  local: Frame;
}

export function createLayout({ width, height, insets, textScale }: Device) {
  const window = { position: 'absolute', left: 0, top: 0, width, height };

  function styleOf({ type, props }: View): Props {
    if (type === 'RNSScreen' || type === 'RNSFullWindowOverlay') return { ...props, ...window };
    if (/ScrollView$/.test(type)) return { ...props, overflow: 'scroll' };
    if (type !== 'RNCSafeAreaView') return props;
    const edges = (props.edges ?? { top: 'additive', bottom: 'additive' }) as Record<string, string>;
    const sides = (['Top', 'Right', 'Bottom', 'Left'] as const).map((side) => {
      const edge = side.toLowerCase() as keyof typeof insets;
      const own = Number(props[`padding${side}`] ?? props.padding ?? 0);
      return [`padding${side}`, own + ((edges[edge] ?? 'off') === 'off' ? 0 : insets[edge])];
    });
    return { ...props, ...Object.fromEntries(sides) };
  }

  function build(view: View): Node {
    const node = Yoga.Node.create();
    applyStyle(node, styleOf(view));
    // A modal window fills the screen, and takes up no space within its parent view.
    if (isModal(view)) applyStyle(node, window);
    if (isText(view) || isField(view)) {
      const measure = isText(view) ? sizeOfText : sizeOfField;
      node.setMeasureFunc((room, mode) =>
        measure(view, mode === MeasureMode.Undefined ? Number.POSITIVE_INFINITY : room, textScale),
      );
    } else for (const [index, child] of view.children.entries()) node.insertChild(build(child), index);
    return node;
  }

  return function layOut(roots: readonly View[]): Map<number, Place> {
    const places = new Map<number, Place>();
    const read = (node: Node, view: View, x: number, y: number) => {
      const { left, top, ...size } = node.getComputedLayout();
      const local = { x: left, y: top, width: size.width, height: size.height };
      const place = { ...local, x: isModal(view) ? 0 : x + left, y: isModal(view) ? 0 : y + top, local };
      places.set(view.tag, place);
      if (isText(view) || isField(view)) return;
      for (const [index, child] of view.children.entries()) read(node.getChild(index), child, place.x, place.y);
    };
    for (const root of roots) {
      const node = build(root);
      node.setWidth(width);
      node.setHeight(height);
      node.calculateLayout(width, height, Direction.LTR);
      read(node, root, 0, 0);
      node.freeRecursive();
    }
    return places;
  };
}
