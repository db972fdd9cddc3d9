/** Lets the wallet's own keypads receive keys from a computer's keyboard. Does nothing on phones. */
import type { View } from 'react-native';

/** Calls the listener for each key while nothing covers `pad`. Returns a function that removes the listener. */
export const onTypedKey =
  (_pad: View, _listener: (key: string) => void): (() => void) =>
  () => {};
