import { readKeyStore } from './keyStoreFile';
import { statusStore } from './status/statusStore';

/**
 * Whether the device has a key store. Resolves with true if the key store can't be read, because it may exist
 * nevertheless.
 */
const hasKeyStore = () =>
  readKeyStore().then(
    (text) => text !== undefined,
    () => true,
  );

/**
 * Marks the wallet as existing if the device has a key store but no settings. That happens when the file with the
 * settings was lost. Without this, the app would offer to create a new wallet, which would overwrite the keys. Must be
 * called before anything else reads the settings, because reading creates them.
 */
export async function findWalletWithoutSettings() {
  if (statusStore.findByKey('1')) return;
  if (await hasKeyStore()) statusStore.isActive = true;
}
