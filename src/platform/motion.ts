/** Disables animations if the user has turned on "reduce motion" on the device. */
import { AccessibilityInfo } from 'react-native';

let isReduced = false;

/** Reads the device's setting and follows its changes. Must be called once, before the first screen is drawn. */
export function followMotion() {
  const setReduced = (isEnabled: boolean) => {
    isReduced = isEnabled;
  };
  AccessibilityInfo.isReduceMotionEnabled().then(setReduced, () => {});
  AccessibilityInfo.addEventListener('reduceMotionChanged', setReduced);
}

export const isMotionReduced = () => isReduced;

/** Returns the duration of an animation in milliseconds: 0 if the user has turned on "reduce motion". */
export const motionTime = (duration: number) => (isReduced ? 0 : duration);
