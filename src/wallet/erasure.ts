/**
 * Erases a wallet: first its keys, then all its records. The setting `isBeingErased` is true from before the first step
 * until after the last one, so that an interrupted erasure is completed at the next start.
 */
import { DEFAULT_AMOUNT_VISIBLE, DEFAULT_HOME_ORDER_BY } from '@/config/constants';
import { DATABASE_FILES } from '@/config/databaseFiles';
import { logError } from '@/config/logging';
import {
  COPIED_SECRET,
  DEVICE_ID,
  GLOBAL_CURRENCY,
  LANGUAGES_STORAGE,
  REMOTE_CONFIG,
  TRANSLATIONS_STORAGE,
  USER_PRIVACY,
} from '@/config/storageKeys';
import { deleteBiometricKey } from '@/platform/biometrics';
import { databasesStored, eraseDatabase, rewriteDatabase } from '@/platform/database';
import { eraseItemsExcept } from '@/platform/keyValueStore';
import { eraseSecrets } from '@/platform/secureStorage';
import { statusDatabase } from './status/schema';
import { statusStore } from './status/statusStore';

/**
 * Storage keys whose entries survive the erasure, because they say nothing about the wallet. `COPIED_SECRET` is needed
 * afterwards: with it, the app removes a copied mnemonic or private key from the clipboard.
 */
const KEPT = [
  COPIED_SECRET,
  DEVICE_ID,
  GLOBAL_CURRENCY,
  LANGUAGES_STORAGE,
  REMOTE_CONFIG,
  TRANSLATIONS_STORAGE,
  USER_PRIVACY,
];

/**
 * Marks the wallet as being erased. Once this has resolved, the wallet is gone even if the app is closed, because the
 * next start completes the erasure.
 */
export async function beginErasure() {
  statusStore.change({
    isBeingErased: true,
    isActive: false,
    biometry: false,
    encryptedPin: '',
    referral: '',
    linkedReferral: '',
    browserCurrentAddress: '',
    amountVisible: DEFAULT_AMOUNT_VISIBLE,
    homeOrderBy: DEFAULT_HOME_ORDER_BY,
  });
  await databasesStored();
}

export async function eraseWallet() {
  await beginErasure();
  await eraseSecrets();
  // An error is harmless. The key could only decrypt the stored PIN, which is deleted already.
  await deleteBiometricKey().catch((error) => logError('cv_change_reset_error', error));
  for (const path of DATABASE_FILES) if (path !== statusDatabase.path) eraseDatabase(path);
  await statusStore.deleteExplainFee();
  rewriteDatabase(statusDatabase.path);
  await databasesStored();
  await eraseItemsExcept(KEPT);
  await statusStore.setShouldShowReferralToast(true);
}

/**
 * Completes an erasure. Must be called before a new wallet is created, and at every start. Erases everything a second
 * time even if the first erasure was completed, because responses to requests that were still running then may have
 * been stored later. Resolves with whether a wallet had been erased.
 */
export async function finishErasure(): Promise<boolean> {
  if (!statusStore.current.isBeingErased) return false;
  await eraseWallet();
  statusStore.change({ isBeingErased: false });
  await databasesStored();
  return true;
}
