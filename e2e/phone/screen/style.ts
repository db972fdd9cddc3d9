/** Hands a view's style to the layout engine, which has a setter for each property. */
import {
  Align,
  Display,
  Edge,
  FlexDirection,
  Gutter,
  Justify,
  type Node,
  Overflow,
  PositionType,
  Wrap,
} from 'yoga-layout';
import type { Props } from '../native/viewManager';

/** Properties whose values are words: "flex-start" is the engine's `FlexStart`. */
const WORDS = {
  ...{ FlexDirection, FlexWrap: Wrap, JustifyContent: Justify, Overflow, Display, PositionType },
  ...{ AlignItems: Align, AlignSelf: Align, AlignContent: Align },
};
const LENGTHS = [
  ...['Width', 'Height', 'MinWidth', 'MinHeight', 'MaxWidth', 'MaxHeight'],
  ...['Flex', 'FlexGrow', 'FlexShrink', 'FlexBasis', 'AspectRatio'],
];
const EDGES = [
  ...[['', Edge.All] as const, ['Vertical', Edge.Vertical] as const, ['Horizontal', Edge.Horizontal] as const],
  ...[['Start', Edge.Start] as const, ['End', Edge.End] as const],
  ...[['Left', Edge.Left] as const, ['Top', Edge.Top] as const],
  ...[['Right', Edge.Right] as const, ['Bottom', Edge.Bottom] as const],
];
const GAPS = [['gap', Gutter.All] as const, ['columnGap', Gutter.Column] as const, ['rowGap', Gutter.Row] as const];

const uncapitalized = (name: string) => name.charAt(0).toLowerCase() + name.slice(1);
const enumKey = (word: string) => word.replace(/(^|-)(\w)/g, (_, __, letter: string) => letter.toUpperCase());

export function applyStyle(node: Node, style: Props) {
  const set = (setter: string, value: unknown, edge?: number) => {
    if (typeof value !== 'number' && typeof value !== 'string') return;
    const call = Reflect.get(node, `set${setter}`) as (...given: unknown[]) => void;
    call.apply(node, edge === undefined ? [value] : [edge, value]);
  };
  for (const [setter, words] of Object.entries(WORDS)) {
    const word = style[setter === 'PositionType' ? 'position' : uncapitalized(setter)];
    if (typeof word === 'string') set(setter, Reflect.get(words, enumKey(word)));
  }
  for (const name of LENGTHS) set(name, style[uncapitalized(name)]);
  for (const [name, edge] of EDGES) {
    set('Margin', style[`margin${name}`], edge);
    set('Padding', style[`padding${name}`], edge);
    set('Border', style[`border${name}Width`], edge);
    set('Position', style[uncapitalized(name) || 'inset'], edge);
  }
  for (const [name, gutter] of GAPS) set('Gap', style[name], gutter);
}
