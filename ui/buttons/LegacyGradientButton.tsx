import type { ReactNode } from 'react';
import type { TextStyle } from 'react-native';
import type { GradientColors } from '@/config/colors';
import { Text } from '../legacyKit';
import { useTheme } from '../theme';
import { Colors, type FontSizeStep, theme as modes } from '../tokens';
import { CountBadge, GradientBar, type GradientBarProps } from './parts';

interface Props extends GradientBarProps {
  text?: string;
  /** Shown instead of `text`. */
  children?: ReactNode;
  /**
   * Replaces the default gradient by a gradient between two colours of `buttonGradient`. `x` and `y` are the indexes of
   * these colours.
   */
  multiColumnButton?: { x: number; y: number };
  secondary?: boolean;
  textSize?: FontSizeStep;
  font?: 'light' | 'regular' | 'medium' | 'bold' | 'black';
  weight?: TextStyle['fontWeight'];
  textTransform?: TextStyle['textTransform'];
  badgeValue?: number | string;
}

/** The older main button, still used for the privacy policy and the update notice. */
export function LegacyGradientButton({
  text = '',
  children = text,
  multiColumnButton,
  secondary = false,
  textSize = 'button',
  font = 'medium',
  weight,
  textTransform,
  badgeValue,
  ...bar
}: Props) {
  const theme = useTheme();
  const { buttonGradient, secondaryGradient } = Colors;
  let colors: GradientColors = secondary ? secondaryGradient : modes.primaryGradient({ theme });
  if (multiColumnButton) {
    const { x, y } = multiColumnButton;
    colors = [buttonGradient[x] ?? buttonGradient[0], buttonGradient[y] ?? buttonGradient[4]];
  }
  return (
    <GradientBar
      {...bar}
      colors={colors}
      spinnerColor={Colors.primaryText}
      caption={
        <Text
          align="center"
          numberOfLines={1}
          adjustsFontSizeToFit
          size={textSize}
          font={font}
          weight={weight}
          textTransform={textTransform}
        >
          {children}
        </Text>
      }
      badge={
        badgeValue ? (
          <CountBadge background={Colors.lighterBackground}>
            <Text>{badgeValue}</Text>
          </CountBadge>
        ) : null
      }
    />
  );
}
