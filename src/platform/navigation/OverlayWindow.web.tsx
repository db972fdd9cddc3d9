import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

export const OverlayWindow = ({ children }: { children: ReactNode }) => <View style={styles.window}>{children}</View>;

/** What it doesn't cover can be pressed. */
const styles = StyleSheet.create({ window: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' } });
