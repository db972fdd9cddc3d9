/** Prepares the app at its start, and then shows the first screen. */

import { setTheme } from '@ui/theme';
import { logError } from '@/config/logging';
import { setScreens } from '@/navigation/open';
import { followScreens } from '@/navigation/pin';
import { preferredLocales } from '@/platform/locales';
import { rememberSplash } from '@/platform/splash';
import { finishReset } from '@/store/resetWallet';
import { findWalletWithoutSettings } from '@/wallet/findWallet';
import { getRef } from '@/wallet/referrals';
import { statusStore } from '@/wallet/status/statusStore';
import { initLanguages } from './initLanguages';
import { lockSplash } from './lockSplash';
import { appInit } from './roots';
import { screens } from './screens';

/** Stores the code of the referral link that started the app, unless an earlier link's code is stored already. */
async function storeReferralCode() {
  const code = await getRef().catch((error) => logError('navigation_error', error));
  if (code && !statusStore.hasReferral) statusStore.referral = code;
}

const resumeBroadcasts = async () => (await import('@/services/chains/broadcast')).resumeBroadcasts();

/** Delay before work that the first screen doesn't need, in milliseconds, so that the first screen is drawn sooner. */
const BACKGROUND_DELAY = 3_000;

export async function launch() {
  setScreens(screens);
  followScreens();
  await findWalletWithoutSettings();
  await finishReset();
  const [theme] = await Promise.all([
    statusStore.getGlobalTheme(),
    storeReferralCode(),
    new Promise<void>((resolve) => initLanguages(preferredLocales()[0], resolve)),
  ]);
  setTheme(theme);
  rememberSplash(statusStore.isActive ? lockSplash(theme) : '');
  await appInit();
  setTimeout(() => {
    const report = (error: unknown) => logError('navigation_error', error);
    statusStore.service.syncData().catch(report);
    resumeBroadcasts().catch(report);
  }, BACKGROUND_DELAY);
}
