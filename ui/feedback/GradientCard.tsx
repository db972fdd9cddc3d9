import type { ReactNode } from 'react';
import type { ViewStyle } from 'react-native';
import { Gradient } from '../kit';
import type { Gradient as GradientValue } from '../theme';

interface Point {
  x: number;
  y: number;
}

interface Props {
  children?: ReactNode;
  colors?: GradientValue;
  start?: Point;
  end?: Point;
  /** Draws the gradient at `angle`, and ignores `start` and `end`. */
  useAngle?: boolean;
  /** In degrees, clockwise. At 0 the gradient runs from the bottom to the top. */
  angle?: number;
  maxHeight?: number;
  align?: ViewStyle['alignItems'];
  borderRadius?: number;
  padding?: number;
  elevation?: number;
  /** The shadow, as in CSS. An empty text removes the shadow. */
  boxShadow?: string;
  disabled?: boolean;
}

/** Returns the start and the end of a gradient that runs through the middle at this angle. */
function pointsAt(angle: number) {
  const radians = (angle * Math.PI) / 180;
  const x = Math.sin(radians) / 2;
  const y = -Math.cos(radians) / 2;
  return { start: { x: 0.5 - x, y: 0.5 - y }, end: { x: 0.5 + x, y: 0.5 + y } };
}

export const GradientCard = ({
  children,
  colors,
  start = { x: 1, y: 0 },
  end = { x: 1, y: 1 },
  useAngle = false,
  angle = 0,
  maxHeight = 380,
  align = 'center',
  borderRadius = 8,
  padding = 0,
  elevation = 5,
  boxShadow = '0px 2px rgba(0, 0, 0, 0.54)',
  disabled = false,
}: Props) => (
  <Gradient
    colors={colors}
    {...(useAngle ? pointsAt(angle) : { start, end })}
    style={[
      { elevation, opacity: disabled ? 0.4 : 1, maxHeight, alignItems: align, borderRadius, padding },
      boxShadow ? { boxShadow } : null,
    ]}
  >
    {children}
  </Gradient>
);
