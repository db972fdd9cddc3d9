/**
 * Covers a screen that shows a mnemonic or private key while the app isn't active, because the phone then takes a
 * picture for its app switcher. Where the phone allows it, screenshots of these screens are blocked, too.
 *
 * Place this component last in the screen, so that it covers everything else.
 */
import { useTheme } from '@ui/theme';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { onAppStateChange } from '@/platform/appState';
import { refuseCapture } from '@/platform/screenCapture';

export function Curtain() {
  const { background } = useTheme().common;
  const [isDown, setDown] = useState(false);
  useEffect(() => onAppStateChange((state) => setDown(state !== 'active')), []);
  useEffect(refuseCapture, []);
  return isDown ? <View testID="curtain" style={[StyleSheet.absoluteFill, { backgroundColor: background }]} /> : null;
}
