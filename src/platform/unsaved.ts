import { showAlert } from './dialogs';

/** The kinds of data that the device has refused to store and hasn't stored since. */
const unsaved = new Set<'records' | 'settings'>();

/**
 * Reports whether the device has stored the latest data. The app continues if it hasn't, so the user is warned, but
 * only once until everything is stored again. The warning is in English, because the file with the translations may be
 * what couldn't be stored.
 */
export function noteStored(what: 'records' | 'settings', isStored: boolean) {
  if (isStored) {
    unsaved.delete(what);
    return;
  }
  if (unsaved.size === 0) {
    showAlert({
      title: 'Your changes are not being saved',
      message:
        'This device has no room for the wallet’s data. Free up some space, and your changes are saved automatically.',
    });
  }
  unsaved.add(what);
}
