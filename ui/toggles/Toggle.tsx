import { useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { deviceOS } from '@/platform/device';
import { motionTime } from '@/platform/motion';
import { Row, Touchable } from '../kit';
import { Colors } from '../tokens';

export interface ToggleProps {
  /** For assistive technology, where a caption beside the switch names it. */
  name?: string;
  /** Moves the switch when it changes. Without it the switch keeps its own position. */
  value?: boolean;
  /** The switch has flipped to this position. */
  onSyncPress?: (value: boolean) => void;
  /** The switch waits: it flips when `decide` is called with true, or when `value` changes. */
  onAsyncPress?: (decide: (flip: boolean, then?: (value: boolean) => void) => void) => void;
  disabled?: boolean;
  /** How far around the switch touches count, too. */
  hitSlopArea?: { top: number; bottom: number; left: number; right: number };
  testID?: string;
}

const TRAVEL = 20;
/** A finger needs 44 points. */
const AROUND = { top: 10, bottom: 10, left: 0, right: 0 };

export function Toggle({
  name,
  value,
  onSyncPress,
  onAsyncPress,
  disabled = false,
  hitSlopArea = AROUND,
  testID,
}: ToggleProps) {
  const [isOn, setOn] = useState(value ?? false);
  const [lastValue, setLastValue] = useState(value);
  if (value !== lastValue) {
    setLastValue(value);
    setOn(value ?? false);
  }

  const [position] = useState(() => new Animated.Value(isOn ? TRAVEL : 0));
  useEffect(() => {
    const toValue = isOn ? TRAVEL : 0;
    const duration = motionTime(150);
    const move = Animated.timing(position, { toValue, duration, useNativeDriver: deviceOS !== 'web' });
    move.start();
    return () => move.stop();
  }, [isOn]);

  const press = () => {
    if (onAsyncPress) {
      onAsyncPress((flip, then) => {
        if (!flip) return;
        setOn(!isOn);
        then?.(!isOn);
      });
    } else {
      setOn(!isOn);
      onSyncPress?.(!isOn);
    }
  };

  const onColor = disabled ? Colors.backgroundDisabled : Colors.backgroundActive;
  return (
    <Row>
      <Touchable
        role="switch"
        aria-checked={isOn}
        disabled={disabled}
        onPress={press}
        testID={testID}
        aria-label={name}
        style={[
          styles.track,
          { backgroundColor: isOn ? onColor : Colors.backgroundInactive },
          disabled && styles.disabled,
        ]}
      >
        <View style={[styles.touchArea, outwards(hitSlopArea)]} />
        <Animated.View style={[styles.knob, { transform: [{ translateX: position }] }]} />
      </Touchable>
    </Row>
  );
}

const outwards = ({ top, bottom, left, right }: NonNullable<ToggleProps['hitSlopArea']>) => ({
  top: -top,
  bottom: -bottom,
  left: -left,
  right: -right,
});

const styles = StyleSheet.create({
  track: { width: 44, height: 24, borderRadius: 12, padding: 2 },
  disabled: { opacity: 0.4 },
  touchArea: { position: 'absolute' },
  knob: { width: 20, height: 20, borderRadius: 10, backgroundColor: Colors.switchCircleColor },
});
