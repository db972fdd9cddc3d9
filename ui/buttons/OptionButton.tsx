import type { ComponentProps, ReactNode } from 'react';
import type { StyleProp, TextStyle } from 'react-native';
import { Gradient, Text, Touchable, View } from '../kit';
import type { Color, Gradient as GradientValue } from '../theme';
import { ButtonSize, type FontSizeStep } from '../tokens';

interface Props {
  /** A text becomes the caption; an element is shown as it is. */
  children?: ReactNode;
  onPress?: () => void;
  /** Fills the button with the gradient. */
  gradient?: boolean;
  /** Draws a ring with the gradient's colours around the button, to mark the selected option. */
  gradientBorders?: boolean;
  xsmall?: boolean;
  small?: boolean;
  medium?: boolean;
  large?: boolean;
  /** As high as its parent. */
  full?: boolean;
  colors?: GradientValue;
  gradientOpt?: Partial<ComponentProps<typeof Gradient>>;
  background?: Color;
  borderRadius?: number;
  /** Width of the ring around the selected option. */
  buttonGradientWidth?: number;
  textSize?: FontSizeStep;
  textColor?: Color;
  textStyle?: StyleProp<TextStyle>;
  testID?: string;
}

const LEFT_TO_RIGHT = { start: { x: 0, y: 0.5 }, end: { x: 1, y: 0.5 } };

/** A button for one of several options. */
export function OptionButton({
  children,
  onPress,
  gradient = false,
  gradientBorders = false,
  xsmall,
  small,
  medium,
  large,
  full,
  colors,
  gradientOpt,
  background = 'common.background',
  borderRadius = 8,
  buttonGradientWidth = 2,
  textSize = 'medium',
  textColor = 'common.text',
  textStyle,
  testID,
}: Props) {
  const sizes = { xsmall, small, medium, large };
  const size = (Object.keys(sizes) as (keyof typeof sizes)[]).find((name) => sizes[name]);
  const height = !size && full ? '100%' : ButtonSize[size ?? 'medium'];
  const radius = gradient ? 8 : borderRadius;

  const caption =
    typeof children === 'string' ? (
      <Text numberOfLines={1} adjustsFontSizeToFit size={textSize} color={textColor} style={textStyle}>
        {children}
      </Text>
    ) : (
      children
    );
  // Without the ring, the margin takes its place, so that the button's content keeps its size when the option is
  // selected.
  const fill = (
    <View
      flex={1}
      align="center"
      justify="center"
      margin={gradientBorders ? buttonGradientWidth : 2}
      background={background}
      borderRadius={borderRadius}
    >
      {caption}
    </View>
  );
  const tile =
    gradient || gradientBorders ? (
      <Gradient
        {...gradientOpt}
        {...LEFT_TO_RIGHT}
        colors={colors}
        style={{
          flex: 1,
          borderRadius: radius,
          flexDirection: 'row',
          alignItems: gradient ? 'center' : 'stretch',
          justifyContent: 'center',
        }}
      >
        {gradient ? caption : fill}
      </Gradient>
    ) : (
      fill
    );

  const frame = { height, width: '100%', borderRadius: radius } as const;
  return onPress ? (
    <Touchable role="radio" aria-checked={gradient || gradientBorders} onPress={onPress} testID={testID} style={frame}>
      {tile}
    </Touchable>
  ) : (
    <View testID={testID} style={frame}>
      {tile}
    </View>
  );
}
