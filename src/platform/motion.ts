/** Whoever asked the device for less motion gets what changes without the way there. */
import { AccessibilityInfo } from 'react-native';

let isReduced = false;

/** Once, before the first screen. */
export function followMotion() {
  const hear = (isEnabled: boolean) => {
    isReduced = isEnabled;
  };
  AccessibilityInfo.isReduceMotionEnabled().then(hear, () => {});
  AccessibilityInfo.addEventListener('reduceMotionChanged', hear);
}

export const isMotionReduced = () => isReduced;

/** How long an animation of so many milliseconds takes this user. */
export const motionTime = (duration: number) => (isReduced ? 0 : duration);
