/** What must stand above native modals, which cover the app's own views on an iPhone. */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { FullWindowOverlay } from 'react-native-screens';
import { deviceOS } from '../device';

export function OverlayWindow({ children }: { children: ReactNode }) {
  const content = <View style={styles.window}>{children}</View>;
  return deviceOS === 'ios' ? <FullWindowOverlay>{content}</FullWindowOverlay> : content;
}

/** What it doesn't cover can be pressed. */
const styles = StyleSheet.create({ window: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' } });
