/** Sizes that depend on the phone's screen, and a listener for the app's changes between foreground and background. */
import { Animated } from 'react-native';
import { onAppStateChange } from '@/platform/appState';
import { deviceOS, isTablet } from '@/platform/device';
import { screenSize } from '@/platform/screen';

/** Sizes of the recent sites on the start page, smaller on screens of low height. */
export const adjustScreen = (screenHeight = screenSize().height) =>
  0.35 * screenHeight <= 220
    ? { itemWrapSize: 70, btnImageSize: 50, btnImagePadding: 0, recentsTextMargin: 15, recentsTextSize: 6 }
    : { itemWrapSize: 100, btnImageSize: 55, btnImagePadding: 20, recentsTextMargin: 26, recentsTextSize: 8 };

/** Whether this is an iPhone with a home indicator, the bar at the bottom of the screen. @public */
export function isIphoneX() {
  const { width, height } = screenSize();
  return deviceOS === 'ios' && !isTablet && [812, 896].some((side) => side === width || side === height);
}

export const ifIphoneX = <Value>(first: Value, second: Value) => (isIphoneX() ? first : second);

/** The animated width of the URL field: 1 is the full width, 0 leaves room for the menu button. */
export const createEditAnimate = (browserMode: boolean, value: unknown) =>
  new Animated.Value(browserMode && value === null ? 0 : 1);

/**
 * Calls `callback` with the app's new state, such as "background" or "active", when the user leaves the wallet or
 * returns.
 */
export const onBackgroundHandler = (callback: (state: string) => void) => ({
  removeListener: onAppStateChange(callback),
});
