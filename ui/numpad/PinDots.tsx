/*
 * Draws the progress of a PIN as a row of dots and lets the parent shake that row through a ref.
 * The parent owns the digits; here only their count matters, and it decides which dots are filled
 * and what screen readers are told. The shake runs on an animated value apart from the props, so
 * it can be triggered again without any change to the digits.
 */
import { type ReactNode, type Ref, useImperativeHandle } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { Announcement } from '@/platform/announce';
import { deviceOS } from '@/platform/device';
import { isMotionReduced } from '@/platform/motion';
import { useConstant } from '@/platform/useConstant';
import { resolveColor } from '../kit/colors';
import { type Color, useTheme } from '../theme';

export interface PinDotsHandle {
  shake(): void;
}

interface Props {
  /** The digits typed so far. */
  pin: readonly number[];
  /** Name for screen readers. */
  name?: string;
  colors?: DotColors;
  /** Minimum height of the box around the dots. */
  minHeight?: number;
  ref?: Ref<PinDotsHandle>;
}

interface DotColors {
  digit: Color;
  digitFilled: Color;
}

const COLORS: DotColors = { digit: 'components.pinModal.digit', digitFilled: 'components.pinModal.digitFilled' };

/**
 * One entry for each dot. The length is also the maximum told to screen readers, and it has to
 * agree with `PIN_LENGTH` in pinEntry.ts, which is 6 as well.
 */
const POSITIONS = [0, 1, 2, 3, 4, 5];
const SHAKE_TIME = 1000;
/**
 * Sideways offsets that the row passes through in turn. The first and the last are 0, so the row
 * starts from its resting place and returns to it.
 */
const SWINGS = [0, -12, 12, -10, 10, -7, 7, -4, 4, -2, 0];

/** Shows how many digits of the PIN are typed, as dots. Never shows the digits or passes them to screen readers. */
export function PinDots({ pin, name, colors = COLORS, minHeight, ref }: Props) {
  // Has to outlive a render: a new value for each typed digit would cut off a running shake.
  const shaken = useConstant(() => new Animated.Value(0));
  useImperativeHandle(ref, () => ({
    shake() {
      if (isMotionReduced()) return;
      // After a finished shake the value is 1. Without this reset, the next one would run from 1
      // to 1 and nothing would move.
      shaken.setValue(0);
      const swing = { toValue: 1, duration: SHAKE_TIME, easing: Easing.out(Easing.quad) };
      // The native driver can animate a transform, but it does not exist on the web.
      Animated.timing(shaken, { ...swing, useNativeDriver: deviceOS !== 'web' }).start();
    },
  }));
  // Spreads the eleven offsets evenly over the progress from 0 to 1: 0.1 gives -12, 0.2 gives 12,
  // and 0.15 lies halfway at 0. Because of the easing, three quarters of the swings are over after
  // half the time, so the shake fades out slowly.
  const translateX = shaken.interpolate({
    inputRange: SWINGS.map((_, index) => index / (SWINGS.length - 1)),
    outputRange: SWINGS,
  });
  // Used both as the value of the progress bar and as the announcement. With no digits there is no
  // announcement, so an empty or cleared PIN stays silent.
  const typed = t('pin.typed', { count: pin.length, all: POSITIONS.length });
  return (
    <PinWrapper minHeight={minHeight}>
      <Animated.View
        accessible
        role="progressbar"
        aria-label={name}
        aria-valuenow={pin.length}
        aria-valuemin={0}
        aria-valuemax={POSITIONS.length}
        aria-valuetext={typed}
        style={[styles.row, { transform: [{ translateX }] }]}
      >
        {POSITIONS.map((position) => (
          <PinDigit key={position} position={position} pin={pin} colors={colors} />
        ))}
      </Animated.View>
      {pin.length > 0 && <Announcement>{typed}</Announcement>}
    </PinWrapper>
  );
}

/** @public */
export const PinWrapper = ({ minHeight = 160, children }: { minHeight?: number; children: ReactNode }) => (
  <View style={[styles.wrapper, { minHeight }]}>{children}</View>
);

/** A single dot, filled once the digit at its position is typed. @public */
export const PinDigit = ({ position, pin, colors = COLORS, testID }: PinDigitProps) => (
  <View style={styles.digit} testID={testID}>
    <Circle color={position < pin.length ? colors.digitFilled : colors.digit} />
  </View>
);

interface PinDigitProps extends Pick<Props, 'pin' | 'colors'> {
  position: number;
  testID?: string;
}

interface CircleProps {
  size?: number;
  color?: Color;
  opacityAmount?: number;
}

/** @public */
export function Circle({ size = 12, color = 'components.pinModal.digit', opacityAmount = 1 }: CircleProps) {
  const backgroundColor = resolveColor(color, useTheme());
  return (
    <View style={{ width: size, height: size, borderRadius: size / 2, opacity: opacityAmount, backgroundColor }} />
  );
}

/**
 * Six digits of 36 take 216 of the row's 264, and the remaining 48 is spread around them. Digits
 * wider than 44 would no longer fit.
 */
const styles = StyleSheet.create({
  wrapper: { maxHeight: 180, alignItems: 'center', justifyContent: 'center' },
  row: { width: 264, flexDirection: 'row', justifyContent: 'space-evenly' },
  digit: { width: 36, height: 36, borderRadius: 18, alignItems: 'center', justifyContent: 'center' },
});
