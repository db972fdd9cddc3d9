import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

export const OverlayWindow = ({ children }: { children: ReactNode }) => <View style={styles.window}>{children}</View>;

/** Clicks pass through wherever the overlay draws nothing. */
const styles = StyleSheet.create({ window: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' } });
