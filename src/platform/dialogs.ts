/**
 * Alerts and action sheets. On phones, alerts are the phone's own. Action sheets are drawn by the components in `ui/`,
 * because Android has no action sheets.
 */
import { Alert } from 'react-native';
import type { AlertOptions } from './pendingDialogs';

export * from './pendingDialogs';

export const showAlert = ({ title, message, buttons, cancelable = false }: AlertOptions) =>
  Alert.alert(title, message, buttons, { cancelable });
