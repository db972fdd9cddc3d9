/** Whether the phone is held in portrait or landscape, and whether the screen may rotate. */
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

/** Calls the listener each time the phone is turned. Returns a function that removes the listener. */
export function onOrientationChange(listener: (orientation: OrientationName) => void): () => void {
  const subscription = addOrientationChangeListener(({ orientationInfo }) =>
    listener(names[orientationInfo.orientation]),
  );
  return () => removeOrientationChangeListener(subscription);
}

/** Lets the screen rotate with the phone. Only for screens that have a landscape layout. */
export const unlockRotation = (): Promise<void> => lockAsync(OrientationLock.DEFAULT);

/** Locks the screen in portrait until `unlockRotation` is called. */
export const lockPortrait = (): Promise<void> => lockAsync(OrientationLock.PORTRAIT_UP);
