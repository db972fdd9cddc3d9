/** Erases the wallet from this device. */
import { logError } from '@/config/logging';
import { eraseWallet, finishErasure } from '@/wallet/erasure';

/**
 * When the key store refuses, the wallet stays as it was. The app has to start anew afterwards: then it erases what
 * answers that were under way have written since.
 */
export async function hardResetWalletData(pin: string) {
  const { getSecretsController } = await import('@/wallet/secretsController');
  await (await getSecretsController()).resetAccountsData(pin);
  await eraseWallet();
}

/** At every start, before anything else reads or writes records. */
export async function finishReset() {
  let wasErased: boolean;
  try {
    wasErased = await finishErasure();
  } catch (cause) {
    throw new Error('Your wallet could not be erased completely. Make room on this device, then try again.', { cause });
  }
  if (!wasErased) return;
  const { openAccountsStore } = await import('@/wallet/accountsStore');
  openAccountsStore().unregisterDevice();
  forgetSites().catch((error) => logError('cv_change_reset_error', error));
}

/** They may know the wallet's addresses. */
async function forgetSites() {
  const { RNCorvaneBrowser } = await import('@/platform/pageView/RNCorvaneBrowser');
  await RNCorvaneBrowser.cleanCookies();
}
