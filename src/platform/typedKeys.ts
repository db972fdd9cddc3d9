/**
 * Lets users type on a computer's keyboard instead of clicking the buttons of the wallet's own keypads. Does nothing on
 * phones.
 */
import type { View } from 'react-native';

/**
 * Calls the listener for each key that is pressed while the keypad `pad` is visible and nothing covers it. Returns a
 * function that removes the listener.
 */
export const onTypedKey =
  (_pad: View, _listener: (key: string) => void): (() => void) =>
  () => {};
