/**
 * `styled` makes the kit's elements from a React Native component and layers of style declarations. The declarations in
 * `fixed` always apply. Each function in `rules` adds its declarations when the element gets the property of the same
 * name, such as `<Row wrap="nowrap" />`:
 *
 *     const Row = styled(ToolkitView, box, {
 *       fixed: { flexDirection: 'row' },
 *       rules: { wrap: (flexWrap: 'wrap' | 'nowrap') => ({ flexWrap }) },
 *     });
 *
 * If two declarations set the same attribute, the later one wins, even if one is a shorthand: `padding` after
 * `paddingTop` sets all four sides. The caller's `style` comes last. The style for a combination of properties is
 * computed once per theme.
 */
import type { ComponentPropsWithRef, ElementType, JSX } from 'react';
import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { type Theme, useTheme } from '../theme';

/**
 * Attributes that a style can set: those of texts, which include those of boxes. Attributes that only pictures have,
 * such as `tintColor`, aren't among them.
 */
export type Declarations = TextStyle;

/** For each property, the style that it declares. A rule is skipped while its property is absent, false, 0 or empty. */
type Rules = Record<string, (value: never, theme: Theme) => Declarations>;

export interface Layer {
  fixed?: Declarations | ((theme: Theme) => Declarations);
  rules?: Rules;
  /** Values for properties that the caller leaves out. */
  defaults?: Record<string, unknown>;
}

type RuleProps<Of extends Layer> = Of extends { rules: infer Own extends Rules }
  ? { [Name in keyof Own]?: Parameters<Own[Name]>[0] | false }
  : unknown;
/** If two layers have a rule for the same property, the later layer decides the property's type. */
type LayerProps<Layers extends readonly Layer[]> = Layers extends readonly [
  ...infer Before extends Layer[],
  infer Last extends Layer,
]
  ? Omit<LayerProps<Before>, keyof RuleProps<Last>> & RuleProps<Last>
  : unknown;
export type StyledProps<Base extends ElementType, Layers extends readonly Layer[]> = LayerProps<Layers> &
  Omit<ComponentPropsWithRef<Base>, keyof LayerProps<Layers> | 'style'> & { style?: StyleProp<Declarations> };

const SHORTHANDS: Record<string, (keyof Declarations)[]> = {
  padding: ['paddingTop', 'paddingRight', 'paddingBottom', 'paddingLeft'],
  paddingVertical: ['paddingTop', 'paddingBottom'],
  paddingHorizontal: ['paddingLeft', 'paddingRight'],
  margin: ['marginTop', 'marginRight', 'marginBottom', 'marginLeft'],
  marginVertical: ['marginTop', 'marginBottom'],
  marginHorizontal: ['marginLeft', 'marginRight'],
  borderWidth: ['borderTopWidth', 'borderRightWidth', 'borderBottomWidth', 'borderLeftWidth'],
};

/**
 * Adds declarations to `style`, with shorthands split into single sides. React Native would let `paddingTop` win over
 * `padding` in any order; here the later declaration must win.
 */
function declare(style: Record<string, unknown>, declarations: Declarations = {}) {
  for (const [name, value] of Object.entries(declarations)) {
    for (const attribute of SHORTHANDS[name] ?? [name]) style[attribute] = value;
  }
  return style;
}

function computeStyle(layers: readonly Layer[], props: Record<string, unknown>, theme: Theme): Declarations {
  const defaults = Object.assign({}, ...layers.map((layer) => layer.defaults));
  const style = {};
  for (const { fixed, rules = {} } of layers) {
    declare(style, typeof fixed === 'function' ? fixed(theme) : fixed);
    for (const [name, rule] of Object.entries(rules)) {
      const value = props[name] === undefined ? defaults[name] : props[name];
      if (value) declare(style, rule(value as never, theme));
    }
  }
  return style;
}

export function styled<Base extends ElementType, const Layers extends readonly Layer[]>(
  Element: Base,
  ...layers: Layers
): (props: StyledProps<Base, Layers>) => JSX.Element {
  const names = new Set(layers.flatMap(({ rules = {} }) => Object.keys(rules)));
  // Computed styles by theme and combination of properties. The cache stays small, because the values are design
  // tokens, of which there are few.
  const cache = new WeakMap<Theme, Map<string, Declarations>>();

  /**
   * Separates properties that declare styles from those for the React Native component. Phones would treat a
   * `paddingTop` passed to the component as a second style.
   */
  function resolve(props: Record<string, unknown>, theme: Theme) {
    const declaring: Record<string, unknown> = {};
    const others: Record<string, unknown> = {};
    let key = '';
    for (const name in props) {
      let value = props[name];
      if (names.has(name)) {
        // Design tokens that differ between the dark and the light theme are functions.
        if (typeof value === 'function') value = value({ theme });
        declaring[name] = value;
        key += `;${name}:${value}`;
      }
      if (!names.has(name) || name === 'disabled') others[name] = value;
    }
    const combinations = cache.get(theme) ?? new Map<string, Declarations>();
    cache.set(theme, combinations);
    let own = combinations.get(key);
    if (!own) {
      own = StyleSheet.create({ own: computeStyle(layers, declaring, theme) }).own;
      combinations.set(key, own);
    }
    return { own, others };
  }

  return function Styled({ style, ...props }) {
    const { own, others } = resolve(props, useTheme());
    const Toolkit = Element as ElementType;
    return <Toolkit {...others} style={style ? [own, declare({}, StyleSheet.flatten(style))] : own} />;
  };
}
