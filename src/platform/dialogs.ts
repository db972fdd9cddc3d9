/**
 * Alerts and action sheets. Phones show their own alerts; action sheets are drawn by `ui/` on every target, since
 * Android has none.
 */
import { Alert } from 'react-native';
import type { AlertOptions } from './pendingDialogs';

export * from './pendingDialogs';

export const showAlert = ({ title, message, buttons, cancelable = false }: AlertOptions) =>
  Alert.alert(title, message, buttons, { cancelable });
