/**
 * Opens the wallet after the PIN was entered or a wallet was created: shows the five tabs and starts the work in the
 * background.
 */
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { screenAs } from '@/navigation/open';
import { scenes } from '@/navigation/scenes';
import { onAppStateChange } from '@/platform/appState';
import { setRoot } from '@/platform/navigation/navigation';
import { startPush } from '@/platform/push';
import { resumeBroadcasts } from '@/services/chains/broadcast';
import { followHoldings } from '@/store/followHoldings';
import { fetchSystemData, loadGlobalCurrency } from '@/store/slices/globals';
import { fetchPortfolio, loadPorfolioBanners, resetPortfolioTimer } from '@/store/slices/portfolio';
import { loadReview } from '@/store/slices/review';
import { syncLanguages } from '@/store/slices/translations';
import { store } from '@/store/store';
import { openAccountsStore } from '@/wallet/accountsStore';
import { getSecretsController } from '@/wallet/secretsController';
import { statusStore } from '@/wallet/status/statusStore';

export { wipeForgottenSecrets } from '@/scenes/security/copySecret';

export async function openWallet(pin: string) {
  const controller = await getSecretsController();
  await controller.restoreLostAccounts(pin);
  const migration = controller.runCoinMigration(pin).catch((error) => void logError('navigation_error', error));
  await controller.runReferralMigration();
  await appendBottomTabs();
  void controller.initConfigs(pin);
  void migration.then((areAccountsNew) => {
    if (!areAccountsNew) return;
    // The balances on the home screen were fetched without the new accounts, so they are fetched again.
    store.dispatch(resetPortfolioTimer());
    void store.dispatch(fetchPortfolio());
  });
}

/** Opens a wallet that was just created or restored. */
export async function openNewWallet() {
  const controller = await getSecretsController();
  void controller.runReferralMigration();
  await appendBottomTabs(true);
}

/** Delay before the push notifications are set up, in milliseconds, so that the tabs are drawn sooner. */
const PUSH_DELAY = 3_000;

/**
 * Starts the push notifications, and makes sure that the back end for notifications has the latest accounts. An earlier
 * registration may have failed, for example because the phone was offline, so each start and each return of the user
 * tries again.
 */
function followPush() {
  const register = () => void openAccountsStore().registerDevice();
  register();
  startPush(({ userId, enabled }) => {
    if (userId) statusStore.oneSignalId = userId;
    statusStore.notificationEnabled = enabled;
    // A new wallet is registered before the push service has assigned an id, and nobody can be notified without one.
    register();
  });
  onAppStateChange((state) => {
    if (state === 'active') register();
  });
}

async function appendBottomTabs(isFirstTime = false) {
  const { dispatch } = store;
  // The user's currency is loaded before the tabs are shown, because the tabs show amounts in this currency.
  await dispatch(loadGlobalCurrency());
  dispatch(followHoldings());
  for (const load of [syncLanguages, fetchSystemData, loadReview, loadPorfolioBanners]) {
    dispatch(load()).catch((error) => logError('navigation_error', error));
  }
  await setRoot({
    tabs: [
      {
        title: t('tabs.feed'),
        icon: 'feed',
        iconSize: 20,
        testID: 'menu-feed-button',
        stack: [screenAs('tab', scenes.feedScreenID, 'feed')],
      },
      {
        title: t('tabs.browser'),
        icon: 'dapps',
        iconSize: 20,
        testID: 'menu-browser-button',
        stack: [screenAs('tab', scenes.tronWebBrowserID, 'tronwebview')],
      },
      {
        title: t('tabs.home'),
        icon: 'wallet',
        iconSize: 20,
        testID: 'menu-home-button',
        stack: [screenAs('tab', scenes.homeId, 'home', { isFirstTime })],
      },
      {
        title: t('tabs.swap'),
        icon: 'exchange',
        iconSize: 22,
        testID: 'menu-swap-button',
        stack: [screenAs('tab', scenes.swapScreenId, 'Swap')],
      },
      {
        title: t('tabs.settings'),
        icon: 'menu',
        iconSize: 20,
        testID: 'menu-settings-button',
        stack: [screenAs('tab', scenes.settingsID, 'settings')],
      },
    ],
    selected: scenes.homeTabIndex,
  });
  // Checks the pending transactions again. The app has already done that when it started, but a browser may have been
  // offline then.
  resumeBroadcasts().catch((error) => logError('navigation_error', error));
  // Asks for permission to send notifications. The app doesn't ask earlier, because somebody without a wallet has
  // nothing to be notified about.
  setTimeout(followPush, PUSH_DELAY);
}
