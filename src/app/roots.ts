/**
 * Shows the first screen: the PIN screen if there is a wallet, otherwise the screens for creating one. `openWallet.ts`
 * is imported dynamically, so that the first screen doesn't have to wait for it.
 */
import { logError } from '@/config/logging';
import { USER_PRIVACY, WALLET_LOST } from '@/config/storageKeys';
import { idOnStack, screenAs } from '@/navigation/open';
import { leaveLock, lockPinModal, testPin } from '@/navigation/pin';
import { setRoot } from '@/platform/navigation/navigation';
import { keyValueStorage } from '@/wallet/keyValueStorage';
import { statusStore } from '@/wallet/status/statusStore';
import { lockAfterAbsence } from './lock';

export async function appInit() {
  if (statusStore.isActive) {
    await setRoot([screenAs('root', 'loading', 'loading')]);
    await lockPinModal({ testInput: testPin, onSuccess: openWallet, onKeysLost: restoreLostWallet });
  } else if (await keyValueStorage.json<unknown>(USER_PRIVACY)) {
    await showOnboarding();
    unregisterDevice().catch((error) => logError('navigation_error', error));
  } else {
    await setRoot([screenAs('root', 'corvane.polcy', 'privacypolicy', { onSuccess: showOnboarding })]);
  }
}

/**
 * Tells the back end for notifications that there is no wallet on this phone. It may still have the accounts of an
 * erased wallet: requests can fail, so every start without a wallet sends this one again.
 */
const unregisterDevice = async () => (await import('@/wallet/accountsStore')).openAccountsStore().unregisterDevice();

async function openWallet(pin: string) {
  lockAfterAbsence();
  await (await import('./openWallet')).openWallet(pin);
}

const openNewWallet = async () => (await import('./openWallet')).openNewWallet();

async function showOnboarding() {
  const isLost = await keyValueStorage.get(WALLET_LOST);
  if (isLost) await keyValueStorage.clean(WALLET_LOST);
  await showFirstTimeRoot(Boolean(isLost));
}

async function restoreLostWallet() {
  await leaveLock();
  await showFirstTimeRoot(true);
}

/**
 * Shows the start screen for creating or restoring a wallet. If the keys of an earlier wallet were lost, `mustRestore`
 * is true and the user can only restore it.
 */
const showFirstTimeRoot = (mustRestore = false) =>
  setRoot([
    screenAs('root', idOnStack('firsttime'), 'firsttime', {
      mustRestore,
      onActive: lockAfterAbsence,
      onSuccess: openNewWallet,
    }),
  ]);
