/** Keys typed on a computer's keyboard, for keypads drawn on the screen. A phone has none. */
import type { View } from 'react-native';

/** The listener hears keys only while `pad` is in front of everything else. Answers the function that ends it. */
export const onTypedKey =
  (_pad: View, _listener: (key: string) => void): (() => void) =>
  () => {};
