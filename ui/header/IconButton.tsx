import type { ComponentProps } from 'react';
import { CVIcon, Touchable } from '../kit';
import { Colors } from '../tokens';

interface Props extends ComponentProps<typeof Touchable> {
  name: ComponentProps<typeof CVIcon>['name'];
  size?: number;
  color?: ComponentProps<typeof CVIcon>['color'];
  padding?: number;
}

export const IconButton = ({ name, size, color = Colors.primaryText, padding = 0, style, ...props }: Props) => (
  <Touchable aria-label={props.testID ?? name} {...props} style={[{ padding }, style]}>
    <CVIcon name={name} size={size} color={color} />
  </Touchable>
);
