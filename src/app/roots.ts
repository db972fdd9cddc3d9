/** What the wallet begins with: the lock, or the way to a new wallet. What opens the wallet is loaded meanwhile. */
import { USER_PRIVACY, WALLET_LOST } from '@/config/storageKeys';
import { idOnStack, screenAs } from '@/navigation/open';
import { leaveLock, lockPinModal, testPin } from '@/navigation/pin';
import { setRoot } from '@/platform/navigation/navigation';
import { keyValueStorage } from '@/wallet/keyValueStorage';
import { statusStore } from '@/wallet/status/statusStore';

export async function appInit() {
  if (statusStore.isActive) {
    await setRoot([screenAs('root', 'loading', 'loading')]);
    await lockPinModal({ testInput: testPin, onSuccess: openWallet, onKeysLost: restoreLostWallet });
  } else if (await keyValueStorage.json<unknown>(USER_PRIVACY)) {
    await beginAnew();
  } else {
    await setRoot([screenAs('root', 'corvane.polcy', 'privacypolicy', { onSuccess: beginAnew })]);
  }
}

const openWallet = async (pin: string) => (await import('./openWallet')).openWallet(pin);
const openNewWallet = async () => (await import('./openWallet')).openNewWallet();

async function beginAnew() {
  const isLost = await keyValueStorage.get(WALLET_LOST);
  if (isLost) await keyValueStorage.clean(WALLET_LOST);
  await showFirstTimeRoot(Boolean(isLost));
}

async function restoreLostWallet() {
  await leaveLock();
  await showFirstTimeRoot(true);
}

/** A lost wallet can only be restored: nothing takes its place until there are words. */
const showFirstTimeRoot = (mustRestore = false) =>
  setRoot([screenAs('root', idOnStack('firsttime'), 'firsttime', { mustRestore, onSuccess: openNewWallet })]);
