/*
 * Builds the caption and the badge of a gradient button and hands them to `GradientBar`, together
 * with the colours that `gradientColors` returns for the theme. The remaining properties pass
 * through unchanged, but are spread first, so the colours, the spinner colour, the caption and the
 * badge set here win. A `badgeValue` of 0 or an empty string gives no badge.
 */
import type { ReactNode } from 'react';
import type { StyleProp, TextStyle } from 'react-native';
import { gradientColors, Text } from '../kit';
import { type Color, type Gradient, useTheme } from '../theme';
import type { FontSizeStep } from '../tokens';
import { CountBadge, GradientBar, type GradientBarProps } from './parts';

interface Props extends GradientBarProps {
  /**
   * Used only if `children` is undefined; a `children` of null leaves the caption empty.
   */
  text?: string;
  /** Shown instead of `text`. */
  children?: ReactNode;
  color?: Gradient;
  textSize?: FontSizeStep;
  textColor?: Color;
  textStyle?: StyleProp<TextStyle>;
  /** A count, shown at the right end. */
  badgeValue?: number | string;
}

/** Button for the main action of a screen. */
export function GradientButton({
  text = '',
  children = text,
  color,
  textSize = 'smaller',
  textColor = 'white',
  textStyle,
  badgeValue,
  ...bar
}: Props) {
  const theme = useTheme();
  return (
    <GradientBar
      {...bar}
      colors={gradientColors(theme, color)}
      spinnerColor="white"
      caption={
        <Text
          montserratBold
          align="center"
          numberOfLines={1}
          adjustsFontSizeToFit
          size={textSize}
          color={textColor}
          style={textStyle}
        >
          {children}
        </Text>
      }
      badge={
        badgeValue ? (
          <CountBadge background={theme.common.secondaryBackground}>
            <Text>{badgeValue}</Text>
          </CountBadge>
        ) : null
      }
    />
  );
}
