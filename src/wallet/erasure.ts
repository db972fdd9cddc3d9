/**
 * Forgets a wallet: its keys first, then every record of it. From before the first step until after the last the settings
 * say that it is being erased: what was interrupted is finished at the next start.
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

/** Entries that say nothing about a wallet, and the one by which its last trace is wiped. */
const KEPT = [
  COPIED_SECRET,
  DEVICE_ID,
  GLOBAL_CURRENCY,
  LANGUAGES_STORAGE,
  REMOTE_CONFIG,
  TRANSLATIONS_STORAGE,
  USER_PRIVACY,
];

/** From here on the wallet is gone, whatever happens. */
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
  // It opens nothing any more.
  await deleteBiometricKey().catch((error) => logError('cv_change_reset_error', error));
  for (const path of DATABASE_FILES) if (path !== statusDatabase.path) eraseDatabase(path);
  await statusStore.deleteExplainFee();
  rewriteDatabase(statusDatabase.path);
  await databasesStored();
  await eraseItemsExcept(KEPT);
  await statusStore.setShouldShowReferralToast(true);
}

/**
 * To be called before a new wallet is made, and at every start: also after an erasure that came to its end, since answers
 * that were under way then may have been written later. Answers whether there was something to do.
 */
export async function finishErasure(): Promise<boolean> {
  if (!statusStore.current.isBeingErased) return false;
  await eraseWallet();
  statusStore.change({ isBeingErased: false });
  await databasesStored();
  return true;
}
