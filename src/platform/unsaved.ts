import { showAlert } from './dialogs';

/** What the device refused last. */
const unsaved = new Set<'records' | 'settings'>();

/**
 * Whether the device stored what it was last given. The work goes on without that, so the user is told, once until it
 * stores everything again; in English, since the file with the texts may be what it has no room for.
 */
export function noteStored(what: 'records' | 'settings', isStored: boolean) {
  if (isStored) {
    unsaved.delete(what);
    return;
  }
  if (unsaved.size === 0) {
    showAlert({
      title: 'Your changes are not being saved',
      message: 'This device has no room for the wallet’s data. Make room: your changes are saved once there is some.',
    });
  }
  unsaved.add(what);
}
