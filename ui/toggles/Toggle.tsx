import { useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { deviceOS } from '@/platform/device';
import { motionTime } from '@/platform/motion';
import { useConstant } from '@/platform/useConstant';
import { Row, Touchable } from '../kit';
import { Colors } from '../tokens';

export interface ToggleProps {
  /** Name for screen readers. Should be the label that is shown beside the switch. */
  name?: string;
  /** Position of the switch. If this is left out, the switch manages its own position. */
  value?: boolean;
  /** Called with the new position after the switch has flipped. */
  onSyncPress?: (value: boolean) => void;
  /**
   * Called on a press instead of flipping the switch at once. The switch flips when `decide(true)` is called, or when
   * `value` changes. `then` receives the new position.
   */
  onAsyncPress?: (decide: (flip: boolean, then?: (value: boolean) => void) => void) => void;
  disabled?: boolean;
  /** Distance from the switch within which touches count for it. */
  hitSlopArea?: { top: number; bottom: number; left: number; right: number };
  testID?: string;
}

const TRAVEL = 20;
/** Extends the touch area of the switch, which is 24 high, to the 44 points that fingers hit reliably. */
const DEFAULT_HIT_SLOP = { top: 10, bottom: 10, left: 0, right: 0 };

export function Toggle({
  name,
  value,
  onSyncPress,
  onAsyncPress,
  disabled = false,
  hitSlopArea = DEFAULT_HIT_SLOP,
  testID,
}: ToggleProps) {
  const [isOn, setOn] = useState(value ?? false);
  const [lastValue, setLastValue] = useState(value);
  if (value !== lastValue) {
    setLastValue(value);
    setOn(value ?? false);
  }

  const position = useConstant(() => new Animated.Value(isOn ? TRAVEL : 0));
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
