/**
 * Alerts and action sheets. Phones show their native alerts. Action sheets are drawn by `ui/` everywhere, because
 * Android has no native ones.
 */
import { Alert } from 'react-native';
import type { AlertOptions } from './pendingDialogs';

export * from './pendingDialogs';

export const showAlert = ({ title, message, buttons, cancelable = false }: AlertOptions) =>
  Alert.alert(title, message, buttons, { cancelable });
