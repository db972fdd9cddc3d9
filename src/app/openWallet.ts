/** What an open wallet consists of, from the PIN on: its five tabs, and what goes on behind them. */
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { screenAs } from '@/navigation/open';
import { scenes } from '@/navigation/scenes';
import { onAppStateChange } from '@/platform/appState';
import { setRoot } from '@/platform/navigation/navigation';
import { startPush } from '@/platform/push';
import { resumeBroadcasts } from '@/services/chains/handOver';
import { followHoldings } from '@/store/followHoldings';
import { fetchSystemData, loadGlobalCurrency } from '@/store/slices/globals';
import { fetchPortfolio, loadPorfolioBanners, resetPortfolioTimer } from '@/store/slices/portfolio';
import { loadReview } from '@/store/slices/review';
import { syncLanguages } from '@/store/slices/translations';
import { store } from '@/store/store';
import { getSecretsController } from '@/wallet/secretsController';
import { statusStore } from '@/wallet/status/statusStore';
import { handleAppStateChange } from './lock';

export { wipeForgottenSecrets } from '@/scenes/security/copySecret';

export async function openWallet(pin: string) {
  const controller = await getSecretsController();
  await controller.bringBackAccounts(pin);
  const migration = controller.runCoinMigration(pin).catch((error) => void logError('navigation_error', error));
  await controller.runReferralMigration();
  await appendBottomTabs();
  controller.initConfigs(pin);
  migration.then((areAccountsNew) => {
    if (!areAccountsNew) return;
    // What home was told is without them.
    store.dispatch(resetPortfolioTimer());
    store.dispatch(fetchPortfolio());
  });
}

/** It was made or restored just now. */
export async function openNewWallet() {
  const controller = await getSecretsController();
  controller.runReferralMigration();
  await appendBottomTabs(true);
}

/** The first tabs come before what they don't need. */
const QUIET_TIME = 3_000;

const followPush = () =>
  startPush(({ userId, enabled }) => {
    if (userId) statusStore.oneSignalId = userId;
    statusStore.notificationEnabled = enabled;
  });

async function appendBottomTabs(isFirstTime = false) {
  const { dispatch } = store;
  // Before any amount is shown.
  await dispatch(loadGlobalCurrency());
  dispatch(followHoldings());
  for (const load of [syncLanguages, fetchSystemData, loadReview, loadPorfolioBanners]) {
    dispatch(load()).catch((error) => logError('navigation_error', error));
  }
  await setRoot({
    tabs: [
      {
        ...{ title: t('tabs.feed'), icon: 'feed', iconSize: 20, testID: 'menu-feed-button' },
        stack: [screenAs('tab', scenes.feedScreenID, 'feed')],
      },
      {
        ...{ title: t('tabs.browser'), icon: 'dapps', iconSize: 20, testID: 'menu-browser-button' },
        stack: [screenAs('tab', scenes.tronWebBrowserID, 'tronwebview')],
      },
      {
        ...{ title: t('tabs.home'), icon: 'wallet', iconSize: 20, testID: 'menu-home-button' },
        stack: [screenAs('tab', scenes.homeId, 'home', { isFirstTime })],
      },
      {
        ...{ title: t('tabs.swap'), icon: 'exchange', iconSize: 22, testID: 'menu-swap-button' },
        stack: [screenAs('tab', scenes.swapScreenId, 'Swap')],
      },
      {
        ...{ title: t('tabs.settings'), icon: 'menu', iconSize: 20, testID: 'menu-settings-button' },
        stack: [screenAs('tab', scenes.settingsID, 'settings')],
      },
    ],
    selected: scenes.homeTabIndex,
  });
  onAppStateChange(handleAppStateChange);
  // Once more: a browser may have had no network for it at the start.
  resumeBroadcasts();
  // The user is asked about notifications only in a wallet of their own.
  setTimeout(followPush, QUIET_TIME);
}
