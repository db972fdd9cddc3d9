/**
 * Draws the overlays, which ask for the PIN. On an iPhone, they need a window of their own, because native modals would
 * otherwise cover them.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { FullWindowOverlay } from 'react-native-screens';
import { deviceOS } from '../device';

export function OverlayWindow({ children }: { children: ReactNode }) {
  const content = <View style={styles.window}>{children}</View>;
  return deviceOS === 'ios' ? <FullWindowOverlay>{content}</FullWindowOverlay> : content;
}

/** `box-none` lets touches pass through to the screen below wherever the overlays draw nothing. */
const styles = StyleSheet.create({ window: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' } });
