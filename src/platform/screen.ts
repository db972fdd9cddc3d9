/** The size of the area in which the wallet is drawn. On phones, this is the app's window. */
import { Dimensions, useWindowDimensions, type View } from 'react-native';

export function screenSize() {
  const { width, height } = Dimensions.get('window');
  return { width, height };
}

/** Returns the same size, and causes a new render when it changes, for example because the phone is turned. */
export function useScreenSize() {
  const { width, height } = useWindowDimensions();
  return { width, height };
}

export interface Place {
  x: number;
  y: number;
  width: number;
  height: number;
}

/**
 * Resolves with a view's position and size in pixels. The position is measured from the top left corner of the wallet.
 */
export const placeOnScreen = (view: View) =>
  new Promise<Place>((resolve) => view.measureInWindow((x, y, width, height) => resolve({ x, y, width, height })));
