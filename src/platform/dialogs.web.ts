/** A browser's own alerts stop the page and look foreign: `ui/` draws them. */
import { type AlertOptions, addDialog } from './pendingDialogs';

export * from './pendingDialogs';

export const showAlert = ({ buttons = [{ text: 'OK' }], ...options }: AlertOptions) =>
  addDialog({ ...options, kind: 'alert', buttons });
