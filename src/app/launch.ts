/** What happens between the app's start and its first screen. */

import { setTheme } from '@ui/theme';
import { logError } from '@/config/logging';
import { setScreens } from '@/navigation/open';
import { followScreens } from '@/navigation/pin';
import { preferredLocales } from '@/platform/locales';
import { finishReset } from '@/store/resetWallet';
import { getRef } from '@/wallet/referrals';
import { findWalletWithoutSettings } from '@/wallet/secretsController';
import { statusStore } from '@/wallet/status/statusStore';
import { initLanguages } from './initLanguages';
import { appInit, QUIET_TIME } from './roots';
import { screens } from './screens';

/** A link never replaces the code of an earlier one. */
async function takeReferral() {
  const code = await getRef().catch((error) => logError('navigation_error', error));
  if (code && !statusStore.hasReferral) statusStore.referral = code;
}

export async function launch() {
  setScreens(screens);
  followScreens();
  await findWalletWithoutSettings();
  await finishReset();
  await Promise.all([
    takeReferral(),
    statusStore.getGlobalTheme().then(setTheme),
    new Promise<void>((resolve) => initLanguages(preferredLocales()[0], resolve)),
  ]);
  await appInit();
  setTimeout(() => statusStore.service.syncData(), QUIET_TIME);
}
