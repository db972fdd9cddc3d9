import type { ComponentProps } from 'react';
import { CVIcon, Touchable } from '../kit';
import { Colors } from '../tokens';

interface Props extends ComponentProps<typeof Touchable> {
  'aria-label': string;
  name: ComponentProps<typeof CVIcon>['name'];
  size?: number;
  color?: ComponentProps<typeof CVIcon>['color'];
  padding?: number;
}

/** Returns the `hitSlop` that extends the touch area of an icon to 44 points, which fingers hit reliably. */
const hitSlopFor = (size: number, padding: number) => Math.max(0, 22 - padding - size / 2);

export const IconButton = ({ name, size, color = Colors.primaryText, padding = 0, style, ...props }: Props) => (
  <Touchable
    hitSlop={size === undefined ? undefined : hitSlopFor(size, padding)}
    {...props}
    style={[{ padding }, style]}
  >
    <CVIcon name={name} size={size} color={color} />
  </Touchable>
);
