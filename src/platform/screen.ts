/** The room that the wallet has to draw in: the phone's window. */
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

/** Where a view stands on the screen. */
export const placeOnScreen = (view: View) =>
  new Promise<Place>((resolve) => view.measureInWindow((x, y, width, height) => resolve({ x, y, width, height })));
