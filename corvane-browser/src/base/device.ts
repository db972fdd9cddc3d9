/** How the browser fits the phone that it runs on. */
import { Animated } from 'react-native';
import { onAppStateChange } from '@/platform/appState';
import { deviceOS, isTablet } from '@/platform/device';
import { screenSize } from '@/platform/screen';

/** Sizes of the start page's recent sites. */
export const adjustScreen = () =>
  0.35 * screenSize().height <= 220
    ? { itemWrapSize: 70, btnImageSize: 50, btnImagePadding: 0, recentsTextMargin: 15, recentsTextSize: 6 }
    : { itemWrapSize: 100, btnImageSize: 55, btnImagePadding: 20, recentsTextMargin: 26, recentsTextSize: 8 };

/** An iPhone with a bar below the screen's content. @public */
export function isIphoneX() {
  const { width, height } = screenSize();
  return deviceOS === 'ios' && !isTablet && [812, 896].some((side) => side === width || side === height);
}

export const ifIphoneX = <Value>(first: Value, second: Value) => (isIphoneX() ? first : second);

/** The address bar's width: 1 is all of it, 0 leaves room for the menu. */
export const createEditAnimate = (browserMode: boolean, value: unknown) =>
  new Animated.Value(browserMode && value === null ? 0 : 1);

/** Tells when the user leaves the wallet and comes back: "background", "active" and so on. */
export const onBackgroundHandler = (callback: (state: string) => void) => ({
  removeListener: onAppStateChange(callback),
});
