/**
 * Beside words and private keys, as the last thing in their screen: falls while the user looks at something else, when
 * the phone takes the picture for its app switcher. Where it can, the phone takes no pictures of these screens at all.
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
