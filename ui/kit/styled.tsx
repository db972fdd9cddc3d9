/**
 * How the kit's elements are made: an element of the toolkit, and layers of style declarations that its properties
 * switch on.
 *
 *     const Row = styled(ToolkitView, box, {
 *       fixed: { flexDirection: 'row' },
 *       rules: { wrap: (flexWrap: 'wrap' | 'nowrap') => ({ flexWrap }) },
 *     });
 *
 * Of two declarations for one attribute the later one wins, whatever their names: `padding` after `paddingTop` sets all
 * four sides. The caller's `style` comes last. A combination of properties is worked out once per theme.
 */
import type { ComponentPropsWithRef, ElementType, JSX } from 'react';
import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { type Theme, useTheme } from '../theme';

/** What can be declared: a text's style covers that of boxes and pictures. */
export type Declarations = TextStyle;

/** One property and what it declares. Asked only while the property is true: not absent, false, 0 or empty. */
type Rules = Record<string, (value: never, theme: Theme) => Declarations>;

export interface Layer {
  fixed?: Declarations | ((theme: Theme) => Declarations);
  rules?: Rules;
  /** Taken for properties that are absent. */
  defaults?: Record<string, unknown>;
}

type RuleProps<Of extends Layer> = Of extends { rules: infer Own extends Rules }
  ? { [Name in keyof Own]?: Parameters<Own[Name]>[0] | false }
  : unknown;
/** Of a property that two layers read, the later layer says what it takes. */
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

/** The toolkit lets `paddingTop` win over `padding` in any order, so the kit speaks of single sides only. */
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
  // Properties name steps, colours and lengths of a design, so there are few combinations of them.
  const known = new WeakMap<Theme, Map<string, Declarations>>();

  /** What declares goes no further: a phone would read a `paddingTop` on the element itself as a style of its own. */
  function resolve(props: Record<string, unknown>, theme: Theme) {
    const declaring: Record<string, unknown> = {};
    const others: Record<string, unknown> = {};
    let key = '';
    for (const name in props) {
      let value = props[name];
      if (names.has(name)) {
        // A design token that follows the theme's mode.
        if (typeof value === 'function') value = value({ theme });
        declaring[name] = value;
        key += `;${name}:${value}`;
      }
      if (!names.has(name) || name === 'disabled') others[name] = value;
    }
    const combinations = known.get(theme) ?? new Map<string, Declarations>();
    known.set(theme, combinations);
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
