/** Passes a view's style to the layout engine Yoga, which has a setter for each property. */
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

/**
 * Style properties whose values are keywords. The layout engine has an enum for each property: the keyword "flex-start"
 * is the enum's `FlexStart`.
 */
const WORDS = {
  FlexDirection,
  FlexWrap: Wrap,
  JustifyContent: Justify,
  Overflow,
  Display,
  PositionType,
  AlignItems: Align,
  AlignSelf: Align,
  AlignContent: Align,
};
const LENGTHS = [
  'Width',
  'Height',
  'MinWidth',
  'MinHeight',
  'MaxWidth',
  'MaxHeight',
  'Flex',
  'FlexGrow',
  'FlexShrink',
  'FlexBasis',
  'AspectRatio',
];
const EDGES = [
  ['', Edge.All] as const,
  ['Vertical', Edge.Vertical] as const,
  ['Horizontal', Edge.Horizontal] as const,
  ['Start', Edge.Start] as const,
  ['End', Edge.End] as const,
  ['Left', Edge.Left] as const,
  ['Top', Edge.Top] as const,
  ['Right', Edge.Right] as const,
  ['Bottom', Edge.Bottom] as const,
];
const GAPS = [['gap', Gutter.All] as const, ['columnGap', Gutter.Column] as const, ['rowGap', Gutter.Row] as const];

const uncapitalized = (name: string) => name.charAt(0).toLowerCase() + name.slice(1);
const enumKey = (word: string) => word.replace(/(^|-)(\w)/g, (_, __, letter: string) => letter.toUpperCase());

type Setter = (node: Node, value: unknown) => void;

const setter =
  (name: string, edge?: number): Setter =>
  (node, value) => {
    const call = Reflect.get(node, `set${name}`) as (...given: unknown[]) => void;
    call.apply(node, edge === undefined ? [value] : [edge, value]);
  };

function wordSetter(name: string, words: object): Setter {
  const set = setter(name);
  return (node, word) => {
    const value = typeof word === 'string' && Reflect.get(words, enumKey(word));
    if (typeof value === 'number') set(node, value);
  };
}

/**
 * The setters, by the name of the style property. They are created only once, because a screen has hundreds of views
 * and each is laid out at every change.
 */
const SETTERS = new Map<string, Setter>([
  ...Object.entries(WORDS).map(
    ([name, words]) => [name === 'PositionType' ? 'position' : uncapitalized(name), wordSetter(name, words)] as const,
  ),
  ...LENGTHS.map((name) => [uncapitalized(name), setter(name)] as const),
  ...EDGES.flatMap(([name, edge]) => [
    [`margin${name}`, setter('Margin', edge)] as const,
    [`padding${name}`, setter('Padding', edge)] as const,
    [`border${name}Width`, setter('Border', edge)] as const,
    [uncapitalized(name) || 'inset', setter('Position', edge)] as const,
  ]),
  ...GAPS.map(([name, gutter]) => [name, setter('Gap', gutter)] as const),
]);

export function applyStyle(node: Node, style: Props) {
  for (const [name, value] of Object.entries(style)) {
    if (typeof value === 'number' || typeof value === 'string') SETTERS.get(name)?.(node, value);
  }
}
