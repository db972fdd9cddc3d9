import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

interface Props {
  /** Called for a press beside the window. */
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
  /** Of the window. */
  windowStyle?: StyleProp<ViewStyle>;
  children: ReactNode;
}

const take = () => true;

/** Dims the screen behind a window. It is no control: the keyboard goes straight to those of the window. */
export const Backdrop = ({ onPress, style, windowStyle, children }: Props) => (
  <View onStartShouldSetResponder={take} onResponderRelease={onPress} style={[styles.backdrop, style]}>
    {/* Presses on the window itself end here. */}
    <View onStartShouldSetResponder={take} style={windowStyle}>
      {children}
    </View>
  </View>
);

const styles = StyleSheet.create({
  backdrop: { flex: 1, alignItems: 'center', backgroundColor: 'rgba(0, 0, 0, 0.6)' },
});
