import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { CVIcon, Row, Touchable } from '../kit';
import type { Color } from '../theme';

const GAP = 8;
/** Minimum width and height of a star's touch area, in points. Fingers easily miss smaller areas. */
const MIN_TOUCH_SIZE = 44;

interface Props {
  max?: number;
  /** How many stars are filled at first. Later changes have no effect. */
  initialValue?: number;
  /** Called with the index of the pressed star, counted from 0. */
  onRating?: (rank: number) => void;
  disabled?: boolean;
  size?: number;
  color?: Color;
}

export function StarRating({ max = 5, initialValue = 0, onRating, disabled, size = 20, color = 'white' }: Props) {
  const stars = Array.from({ length: max }, (_, rank) => rank);
  const [filled, setFilled] = useState(initialValue);

  function rate(rank: number) {
    setFilled(rank + 1);
    requestAnimationFrame(() => onRating?.(rank));
  }

  return (
    <Row role="radiogroup">
      {stars.map((rank) => (
        <Touchable
          key={rank}
          role="radio"
          aria-checked={filled === rank + 1}
          aria-label={`${rank + 1}/${max}`}
          disabled={disabled}
          onPress={() => rate(rank)}
          style={disabled ? { paddingRight: GAP } : [styles.star, { width: Math.max(MIN_TOUCH_SIZE, size + GAP) }]}
        >
          <CVIcon name={rank < filled ? 'favorited' : 'favorite'} size={size} color={color} />
        </Touchable>
      ))}
    </Row>
  );
}

const styles = StyleSheet.create({
  star: { minHeight: MIN_TOUCH_SIZE, alignItems: 'center', justifyContent: 'center' },
});
