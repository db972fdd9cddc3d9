/** The room that the wallet has to draw in: the phone's window. */
import { Dimensions } from 'react-native';

export function screenSize() {
  const { width, height } = Dimensions.get('window');
  return { width, height };
}
