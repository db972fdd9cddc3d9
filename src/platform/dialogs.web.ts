/**
 * Alerts and action sheets in a browser. Both are drawn by the components in `ui/`. The browser's own alerts aren't
 * used, because they block the page and don't match the wallet's design.
 */
import { type AlertOptions, addDialog } from './pendingDialogs';

export * from './pendingDialogs';

export const showAlert = ({ buttons = [{ text: 'OK' }], ...options }: AlertOptions) =>
  addDialog({ ...options, kind: 'alert', buttons });
