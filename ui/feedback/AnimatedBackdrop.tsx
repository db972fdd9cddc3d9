import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { FadeIn } from './FadeIn';

interface Props {
  background?: string;
  /** Called when the user presses beside the content. */
  onBackgroundPress?: () => void;
  animationDuration?: number;
  containerStyle?: StyleProp<ViewStyle>;
  children: ReactNode;
}

const take = () => true;

/** Covers the screen with a dimmed background and fades the content in. */
export const AnimatedBackdrop = ({
  background = 'rgba(0,0,0,0.4)',
  onBackgroundPress,
  animationDuration = 300,
  containerStyle = styles.fill,
  children,
}: Props) => (
  <View style={[styles.fill, { backgroundColor: background }]}>
    <FadeIn duration={animationDuration} style={containerStyle}>
      <View onStartShouldSetResponder={take} onResponderRelease={onBackgroundPress} style={StyleSheet.absoluteFill} />
      {children}
    </FadeIn>
  </View>
);

const styles = StyleSheet.create({ fill: { flex: 1 } });
