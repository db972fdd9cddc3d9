import { readKeyStore } from './keyStoreFile';
import { statusStore } from './status/statusStore';

/** Also when nobody can tell. */
const hasKeyStore = () =>
  readKeyStore().then(
    (text) => text !== undefined,
    () => true,
  );

/**
 * Settings that were never written beside a key store have been lost, not never made: the wallet is here all the same,
 * and no new one may take its place. To be called before anything else looks at them.
 */
export async function findWalletWithoutSettings() {
  if (statusStore.findByKey('1')) return;
  if (await hasKeyStore()) statusStore.isActive = true;
}
