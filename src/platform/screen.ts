/** The size of the area in which the wallet is drawn: on a phone, its window. */
import { Dimensions, type View } from 'react-native';

export function screenSize() {
  const { width, height } = Dimensions.get('window');
  return { width, height };
}

export interface Place {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Resolves to a view's position and size on the screen. */
export const placeOnScreen = (view: View) =>
  new Promise<Place>((resolve) => view.measureInWindow((x, y, width, height) => resolve({ x, y, width, height })));
