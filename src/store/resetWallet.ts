/** Erases the wallet from this device. */
import { logError } from '@/config/logging';
import { eraseWallet, finishErasure } from '@/wallet/erasure';

/**
 * Erases the wallet. If the key store can't be opened with the PIN, throws and changes nothing. The app has to restart
 * afterwards. Responses to requests that are still running may be stored after the erasure, so the next start erases
 * the wallet's data again.
 */
export async function hardResetWalletData(pin: string) {
  const { getSecretsController } = await import('@/wallet/secretsController');
  await (await getSecretsController()).resetAccountsData(pin);
  await eraseWallet();
}

/**
 * If the wallet was erased before the app was restarted, erases its data once more. This completes an interrupted
 * erasure, and deletes server responses that arrived after the erasure and were still stored. Must be called at every
 * start, before anything else reads or writes records.
 */
export async function finishReset() {
  let wasErased: boolean;
  try {
    wasErased = await finishErasure();
  } catch (cause) {
    throw new Error('Your wallet could not be erased completely. Free up some space, then try again.', { cause });
  }
  if (wasErased) forgetSites().catch((error) => logError('cv_change_reset_error', error));
}

/**
 * Deletes the cookies of the websites that the user has visited in the wallet. The websites may use them to recognise
 * the user and the erased wallet's addresses.
 */
async function forgetSites() {
  const { RNCorvaneBrowser } = await import('@/platform/pageView/RNCorvaneBrowser');
  await RNCorvaneBrowser.cleanCookies();
}
