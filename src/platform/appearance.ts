/**
 * Applies the wallet's light or dark theme to the elements that the phone draws: alerts, the keyboard and Android's
 * navigation bar.
 */
import { NavigationBar } from 'expo-navigation-bar';
import { Appearance } from 'react-native';
import { deviceOS } from './device';

export function setAppearance(scheme: 'dark' | 'light') {
  Appearance.setColorScheme(scheme);
  // On Android, the style is the colour of the buttons in the navigation bar, not of the bar itself. So a dark theme
  // needs light buttons.
  if (deviceOS === 'android') NavigationBar.setStyle(scheme === 'dark' ? 'light' : 'dark');
}
