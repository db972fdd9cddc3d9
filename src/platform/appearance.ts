/** Gives the phone's alerts, keyboard and navigation bar the same theme as the wallet. */
import { NavigationBar } from 'expo-navigation-bar';
import { Appearance } from 'react-native';
import { deviceOS } from './device';

export function setAppearance(scheme: 'dark' | 'light') {
  Appearance.setColorScheme(scheme);
  // On Android the style names the colour of the buttons, not of the bar behind them.
  if (deviceOS === 'android') NavigationBar.setStyle(scheme === 'dark' ? 'light' : 'dark');
}
