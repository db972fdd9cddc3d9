/** Building blocks of the buttons in this folder. */
import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import type { GradientColors, LiteralColor } from '@/config/colors';
import { Touchable } from '../kit';
import { type Length, toLength } from '../kit/lengths';
import { ButtonSize, type ButtonSizeStep, Spacing, type SpacingStep } from '../tokens';

interface Point {
  /**
   * Fraction of the gradient box's width, from 0 at the left edge to 1 at the right.
   */
  x: number;
  /**
   * Fraction of the height, from 0 at the top to 1 at the bottom. The default points (0, 1) and
   * (1, 1) share one y, so the colours change only from left to right.
   */
  y: number;
}

/** Properties that `GradientButton` and `LegacyGradientButton` have in common. */
export interface GradientBarProps {
  onPress?: () => void;
  disabled?: boolean;
  /** Shows a spinner and ignores presses, so that nothing is sent twice. */
  loading?: boolean;
  /**
   * Looked up in both `ButtonSize` for the height and `Spacing` for the side padding, so a step
   * has to exist in both tables.
   */
  size?: ButtonSizeStep;
  /**
   * A width of 0 counts as not given, and the bar then stretches across its parent.
   */
  width?: Length;
  /** Shares the width of the row equally with the other buttons in it. */
  full?: boolean;
  marginVertical?: SpacingStep;
  rightRadius?: number;
  leftRadius?: number;
  gradientStart?: Point;
  gradientEnd?: Point;
  testID?: string;
}

interface BarContent {
  colors: GradientColors;
  spinnerColor: LiteralColor;
  caption: ReactNode;
  badge: ReactNode;
}

/**
 * The outer `Touchable` takes the presses and the place in the layout, and the gradient inside it
 * draws the bar. `hitSlop` adds what the bar lacks to a touch height of 44: a bar 30 high gets 22
 * - 15 = 7 on each side, and one of 44 or more gets 0. While loading, only the handler is removed,
 * so the bar isn't dimmed as a disabled one is.
 */
export const GradientBar = ({
  onPress,
  disabled = false,
  loading = false,
  size = 'large',
  width,
  full,
  marginVertical = 'none',
  rightRadius = 8,
  leftRadius = 8,
  gradientStart = { x: 0, y: 1 },
  gradientEnd = { x: 1, y: 1 },
  testID,
  colors,
  spinnerColor,
  caption,
  badge,
}: GradientBarProps & BarContent) => (
  <Touchable
    onPress={loading ? undefined : onPress}
    disabled={disabled}
    aria-busy={loading}
    hitSlop={Math.max(0, 22 - ButtonSize[size] / 2)}
    testID={testID}
    style={[
      { marginVertical: Spacing[marginVertical], outlineOffset: 2 },
      width ? { width: toLength(width) } : styles.asWideAsParent,
      full && styles.full,
    ]}
  >
    <LinearGradient
      colors={colors}
      start={gradientStart}
      end={gradientEnd}
      style={[
        styles.bar,
        {
          height: ButtonSize[size],
          paddingHorizontal: Spacing[size],
          opacity: disabled ? 0.4 : 1,
          borderTopRightRadius: rightRadius,
          borderBottomRightRadius: rightRadius,
          borderTopLeftRadius: leftRadius,
          borderBottomLeftRadius: leftRadius,
        },
      ]}
    >
      {loading && <Spinner color={spinnerColor} />}
      <View style={styles.caption}>{caption}</View>
      {badge}
    </LinearGradient>
  </Touchable>
);

export const Spinner = ({ color }: { color: LiteralColor }) => (
  <ActivityIndicator size="small" color={color} style={styles.spinner} />
);

/** A count at the right end of a button. */
export const CountBadge = ({ background, children }: { background: LiteralColor; children: ReactNode }) => (
  <View style={styles.badgePlace}>
    <View style={[styles.badge, { backgroundColor: background }]}>{children}</View>
  </View>
);

/**
 * `badgePlace` is positioned absolutely, so a badge takes no room in the row and the caption stays
 * centred. `flexShrink` lets a long caption give way instead of pushing past the bar.
 */
const styles = StyleSheet.create({
  asWideAsParent: { alignSelf: 'stretch' },
  full: { flexGrow: 1, flexBasis: 0 },
  bar: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', position: 'relative' },
  caption: { flexShrink: 1 },
  spinner: { marginRight: 10 },
  badgePlace: { position: 'absolute', top: 0, bottom: 0, right: 15, justifyContent: 'center' },
  badge: { width: 35, height: 35, borderRadius: 8, alignItems: 'center', justifyContent: 'center' },
});
