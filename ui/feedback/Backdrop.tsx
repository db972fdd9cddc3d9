import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

interface Props {
  /** Called when the user presses beside the window. */
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
  /** Style of the window. */
  windowStyle?: StyleProp<ViewStyle>;
  children: ReactNode;
}

const take = () => true;

/**
 * Dims the screen behind a window. A plain view that listens for touches, not a button, so that the keyboard focus goes
 * straight to the controls in the window.
 */
export const Backdrop = ({ onPress, style, windowStyle, children }: Props) => (
  <View onStartShouldSetResponder={take} onResponderRelease={onPress} style={[styles.backdrop, style]}>
    {/* Takes presses on the window, so that they don't reach the backdrop and close the window. */}
    <View onStartShouldSetResponder={take} style={windowStyle}>
      {children}
    </View>
  </View>
);

const styles = StyleSheet.create({
  backdrop: { flex: 1, alignItems: 'center', backgroundColor: 'rgba(0, 0, 0, 0.6)' },
});
