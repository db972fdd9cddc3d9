/**
 * Colour properties of the kit's elements. Each takes a colour or its path in the palette, such as "common.text".
 * `textColor`, `iconColor`, `background` and `borderColor` are layers: sets of style declarations that `styled`
 * combines into an element.
 */
import type { Color, Gradient, GradientColors, Theme } from '../theme';
import type { Layer } from './styled';

/** A text with a dot is a palette path, unless it is a colour with an opacity, such as "rgba(0, 0, 0, 0.6)". */
const isPath = (value: unknown): value is never =>
  typeof value === 'string' && value.includes('.') && !value.includes('(');

export const resolveColor = (value: Color, theme: Theme): string => (isPath(value) ? theme.getColor(value) : value);

export const textColor = {
  fixed: (theme) => ({ color: theme.common.text }),
  rules: { color: (value: Color, theme: Theme) => ({ color: resolveColor(value, theme) }) },
} satisfies Layer;

export const iconColor = { ...textColor, fixed: (theme) => ({ color: theme.common.icon }) } satisfies Layer;

export const background = {
  rules: { background: (value: Color, theme: Theme) => ({ backgroundColor: resolveColor(value, theme) }) },
} satisfies Layer;

export const borderColor = {
  rules: { borderColor: (value: Color, theme: Theme) => ({ borderColor: resolveColor(value, theme) }) },
} satisfies Layer;

export function gradientColors(theme: Theme, colors: Gradient = theme.common.gradient.primary): GradientColors {
  return isPath(colors) ? theme.getColor(colors, ['#0f0', '#0f0'] as never) : (colors as GradientColors);
}
