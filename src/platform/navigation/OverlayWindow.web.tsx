import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

export const OverlayWindow = ({ children }: { children: ReactNode }) => <View style={styles.window}>{children}</View>;

/** `box-none` lets clicks pass through to the screen below wherever the overlays draw nothing. */
const styles = StyleSheet.create({ window: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' } });
