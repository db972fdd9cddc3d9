/** Switches animations off for users who have asked their device for less motion. */
import { AccessibilityInfo } from 'react-native';

let isReduced = false;

/** Reads the device's setting and follows its changes. Call this once, before the first screen. */
export function followMotion() {
  const setReduced = (isEnabled: boolean) => {
    isReduced = isEnabled;
  };
  AccessibilityInfo.isReduceMotionEnabled().then(setReduced, () => {});
  AccessibilityInfo.addEventListener('reduceMotionChanged', setReduced);
}

export const isMotionReduced = () => isReduced;

/** Returns how many milliseconds an animation should take: none if the user wants less motion. */
export const motionTime = (duration: number) => (isReduced ? 0 : duration);
