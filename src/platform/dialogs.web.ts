/** In a browser, alerts are drawn by `ui/`, because the browser's own ones block the page and look foreign. */
import { type AlertOptions, addDialog } from './pendingDialogs';

export * from './pendingDialogs';

export const showAlert = ({ buttons = [{ text: 'OK' }], ...options }: AlertOptions) =>
  addDialog({ ...options, kind: 'alert', buttons });
