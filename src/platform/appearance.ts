/** Tells the phone the wallet's theme: its alerts, its keyboard and the bar of its own buttons follow. */
import { NavigationBar } from 'expo-navigation-bar';
import { Appearance } from 'react-native';
import { deviceOS } from './device';

export function setAppearance(scheme: 'dark' | 'light') {
  Appearance.setColorScheme(scheme);
  // There the colour is that of the buttons.
  if (deviceOS === 'android') NavigationBar.setStyle(scheme === 'dark' ? 'light' : 'dark');
}
