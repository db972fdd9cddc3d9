import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

interface Props {
  /** Called when the user presses outside the dialog. */
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
  /** Style of the dialog. */
  windowStyle?: StyleProp<ViewStyle>;
  children: ReactNode;
}

const take = () => true;

/**
 * Dims the screen behind a dialog. A plain view with touch handlers instead of a button, so that keyboard focus skips
 * it and goes straight to the dialog's controls.
 */
export const Backdrop = ({ onPress, style, windowStyle, children }: Props) => (
  <View onStartShouldSetResponder={take} onResponderRelease={onPress} style={[styles.backdrop, style]}>
    {/* Catches presses on the dialog, so that they don't reach the backdrop and close the dialog. */}
    <View onStartShouldSetResponder={take} style={windowStyle}>
      {children}
    </View>
  </View>
);

const styles = StyleSheet.create({
  backdrop: { flex: 1, alignItems: 'center', backgroundColor: 'rgba(0, 0, 0, 0.6)' },
});
