/** Draws overlays above native modals, which would otherwise cover them on an iPhone. */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { FullWindowOverlay } from 'react-native-screens';
import { deviceOS } from '../device';

export function OverlayWindow({ children }: { children: ReactNode }) {
  const content = <View style={styles.window}>{children}</View>;
  return deviceOS === 'ios' ? <FullWindowOverlay>{content}</FullWindowOverlay> : content;
}

/** Touches pass through wherever the overlay draws nothing. */
const styles = StyleSheet.create({ window: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' } });
