/** Cards, rows, badges, lines, spinners and gradients. */
import { LinearGradient } from 'expo-linear-gradient';
import type { ComponentProps } from 'react';
import { ActivityIndicator, View as ToolkitView } from 'react-native';
import {
  type Color,
  type Gradient as GradientValue,
  type LiteralColor,
  Colors as tableColors,
  useTheme,
} from '../theme';
import { Colors, type SpacingStep } from '../tokens';
import { box } from './boxes';
import { borderColor, gradientColors, resolveColor } from './colors';
import { type Length, step, toLength } from './lengths';
import { Touchable } from './pressables';
import { styled } from './styled';

/**
 * `Colors` is read once, when the module loads, so the background is not looked up again when the
 * theme changes. Only the padding can be chosen, by the name of a step.
 */
export const Card = styled(ToolkitView, {
  defaults: { paddingSize: 'medium' },
  rules: { paddingSize: (name: SpacingStep) => ({ padding: step(name) }) },
  fixed: { backgroundColor: Colors.darkerBackground, width: '100%', borderRadius: 6 },
});

/**
 * Built on `Touchable`, so the whole card reacts to a press and dims. It pads the top only; its
 * content has to bring the space on the other sides.
 */
export const TransactionCard = styled(Touchable, {
  fixed: { paddingTop: step('medium'), backgroundColor: Colors.background, width: '100%', borderRadius: 6 },
});

export const VoteRow = styled(ToolkitView, {
  fixed: { borderBottomWidth: 1, borderColor: Colors.lighterBackground, marginRight: step('large') },
});

/**
 * Only the right corners are rounded, so the badge looks attached to whatever edge lies on its
 * left.
 */
export const LeftBadge = styled(ToolkitView, {
  fixed: {
    justifyContent: 'center',
    backgroundColor: Colors.lighterBackground,
    borderTopRightRadius: 8,
    borderBottomRightRadius: 8,
    width: 80,
    height: 35,
    marginVertical: 15,
    paddingRight: 15,
    marginRight: 20,
  },
});

/**
 * A list entry with a hairline below it by default; `top` adds another above. Both lines share one
 * `borderColor`, which must be a literal colour because this rule does not look up palette paths.
 */
export const Item = styled(ToolkitView, {
  fixed: { justifyContent: 'center' },
  defaults: { bottom: true, borderColor: Colors.selectedCoin },
  rules: {
    padding: (padding: number) => ({ padding }),
    height: (height: number) => ({ height }),
    borderColor: (color: LiteralColor) => ({ borderColor: color }),
    // The parameter is typed `true` because a flag that is false adds no style, so the rule has no
    // second case to handle.
    bottom: (_: true) => ({ borderBottomWidth: 0.25 }),
    top: (_: true) => ({ borderTopWidth: 0.25 }),
  },
});

/**
 * The property is called `color`, but it paints the background. Texts inside need a colour of
 * their own.
 */
const filled = { color: (backgroundColor: LiteralColor) => ({ backgroundColor }) };

/**
 * Without `color`, `Label` and `Tag` have no background, because neither declares a default. They
 * differ only in padding.
 */
export const Label = styled(ToolkitView, { fixed: { padding: step('small'), borderRadius: 4 }, rules: filled });
export const Tag = styled(ToolkitView, { fixed: { padding: step('xsmall'), borderRadius: 4 }, rules: filled });

/**
 * A radius of 12 is half the height of 24, which turns the ends into semicircles. The badge grows
 * with its content but is never narrower than 80.
 */
export const Badge = styled(ToolkitView, box, {
  fixed: { height: 24, borderRadius: 12, minWidth: 80, alignItems: 'center', justifyContent: 'center' },
});
/**
 * Width and height of 24 with a radius of 12 make a circle.
 */
export const BadgeStatus = styled(ToolkitView, {
  fixed: { width: 24, height: 24, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  defaults: { color: tableColors.white },
  rules: filled,
});

/**
 * Shared by both lines, which read `size` differently: as the width of the horizontal line and the
 * height of the vertical one. The colour is a palette path, which the `borderColor` layer resolves
 * for the current theme.
 */
const lineDefaults = { size: '100%', borderColor: 'common.divisory' };
/**
 * `alignSelf` centres a line that is shorter than its parent, for example one with `size="50%"`.
 */
const HorizontalLine = styled(ToolkitView, borderColor, {
  fixed: { borderBottomWidth: 1, height: 1, alignSelf: 'center' },
  defaults: lineDefaults,
  rules: { size: (value: Length) => ({ width: toLength(value) }) },
});
/**
 * The default height of 100% needs a parent whose height is known; otherwise the percentage has
 * nothing to refer to.
 */
const VerticalLine = styled(ToolkitView, borderColor, {
  fixed: { borderLeftWidth: 1, width: 1, marginTop: 15, alignSelf: 'center' },
  defaults: lineDefaults,
  rules: { size: (value: Length) => ({ height: toLength(value) }) },
});

/** A separator line, one pixel thick. */
export const Divisory = ({ vertical, ...props }: ComponentProps<typeof HorizontalLine> & { vertical?: boolean }) =>
  vertical ? <VerticalLine {...props} /> : <HorizontalLine {...props} />;

/**
 * Replaces the spinner's own `color` type so that callers can also pass a palette path, such as
 * "common.text".
 */
type SpinnerProps = Omit<ComponentProps<typeof ActivityIndicator>, 'color'> & { color?: Color };

/**
 * `color` is taken out of the properties before they are spread, so the unresolved path can't
 * overwrite the resolved colour.
 */
export const ActivityIndicatorStyled = ({ color = 'common.activityIndicator', ...props }: SpinnerProps) => (
  <ActivityIndicator color={resolveColor(color, useTheme())} {...props} />
);

/**
 * `colors` becomes optional and may be a palette path. If it is left out, `gradientColors` uses
 * the theme's primary gradient.
 */
type GradientProps = Omit<ComponentProps<typeof LinearGradient>, 'colors'> & { colors?: GradientValue };

/** A colour gradient, by default from the top left to the bottom right. */
export const Gradient = ({ colors, start = { x: 0, y: 0 }, end = { x: 1, y: 1 }, ...props }: GradientProps) => (
  <LinearGradient colors={gradientColors(useTheme(), colors)} start={start} end={end} {...props} />
);
