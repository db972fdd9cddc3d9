import { showAlert } from './dialogs';

/** The kinds of data whose latest changes aren't stored, because the device couldn't store them. */
const unsaved = new Set<'records' | 'settings'>();

/**
 * Called when the device has stored data or has failed to do so. After a failure, the app continues, but warns the user
 * that changes aren't saved. The next warning is possible only after everything is stored again. The warning is always
 * in English, because the translations may be among the data that couldn't be stored.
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
