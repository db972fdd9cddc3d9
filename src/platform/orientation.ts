/** How the phone is held. */
import {
  addOrientationChangeListener,
  getOrientationAsync,
  lockAsync,
  Orientation,
  OrientationLock,
  removeOrientationChangeListener,
} from 'expo-screen-orientation';

export type OrientationName = 'PORTRAIT' | 'PORTRAIT-UPSIDEDOWN' | 'LANDSCAPE-LEFT' | 'LANDSCAPE-RIGHT' | 'UNKNOWN';

const names: Record<Orientation, OrientationName> = {
  [Orientation.UNKNOWN]: 'UNKNOWN',
  [Orientation.PORTRAIT_UP]: 'PORTRAIT',
  [Orientation.PORTRAIT_DOWN]: 'PORTRAIT-UPSIDEDOWN',
  [Orientation.LANDSCAPE_LEFT]: 'LANDSCAPE-LEFT',
  [Orientation.LANDSCAPE_RIGHT]: 'LANDSCAPE-RIGHT',
};

export const currentOrientation = async (): Promise<OrientationName> => names[await getOrientationAsync()];

/** Answers the function that ends the subscription. */
export function onOrientationChange(listener: (orientation: OrientationName) => void): () => void {
  const subscription = addOrientationChangeListener(({ orientationInfo }) =>
    listener(names[orientationInfo.orientation]),
  );
  return () => removeOrientationChangeListener(subscription);
}

/** For the screens that have a layout for it. */
export const turnWithPhone = (): Promise<void> => lockAsync(OrientationLock.DEFAULT);

/** Until a screen allows more. */
export const keepUpright = (): Promise<void> => lockAsync(OrientationLock.PORTRAIT_UP);
