/** The wallet's three faces: loading, setting up a wallet, and the five tabs of an open one. */
import { logError } from '@/config/logging';
import { USER_PRIVACY } from '@/config/storageKeys';
import { t } from '@/i18n/translator';
import { idOnStack, screenAs } from '@/navigation/open';
import { leaveLock, lockPinModal } from '@/navigation/pin';
import { scenes } from '@/navigation/scenes';
import { onAppStateChange } from '@/platform/appState';
import { type ShownScreen, setRoot, type Tab } from '@/platform/navigation/navigation';
import { startPush } from '@/platform/push';
import { fetchSystemData, loadGlobalCurrency } from '@/store/slices/globals';
import { loadPorfolioBanners } from '@/store/slices/portfolio';
import { findOutstandingTokens } from '@/store/slices/restore';
import { loadReview } from '@/store/slices/review';
import { syncLanguages } from '@/store/slices/translations';
import { store } from '@/store/store';
import { keyValueStorage } from '@/wallet/keyValueStorage';
import { getSecretsController, tryToOpenStore } from '@/wallet/secretsController';
import { statusStore } from '@/wallet/status/statusStore';
import { handleAppStateChange } from './lock';

/** Shows what the wallet begins with: the lock, or the way to a new wallet. */
export async function appInit() {
  await store.dispatch(loadGlobalCurrency());
  if (statusStore.isActive) {
    await setRoot([screenAs('root', 'loading', 'loading')]);
    await lockPinModal({ testInput: tryToOpenStore, onSuccess: openWallet, onKeysLost: restoreLostWallet });
  } else if (await keyValueStorage.json<unknown>(USER_PRIVACY)) {
    await showFirstTimeRoot();
  } else {
    await showPrivacyPolicy(() => showFirstTimeRoot());
  }
}

async function openWallet(pin: string) {
  const controller = await getSecretsController();
  await controller.bringBackAccounts(pin);
  controller.runCoinMigration(pin);
  await controller.runReferralMigration();
  await appendBottomTabs();
  controller.initConfigs(pin);
  store.dispatch(findOutstandingTokens());
}

const showPrivacyPolicy = (onSuccess: () => Promise<void>) =>
  setRoot([screenAs('root', 'corvane.polcy', 'privacypolicy', { onSuccess })]);

async function restoreLostWallet() {
  await leaveLock();
  await showFirstTimeRoot(true);
}

/** A lost wallet can only be restored: nothing takes its place until there are words. */
async function showFirstTimeRoot(mustRestore = false) {
  await store.dispatch(loadGlobalCurrency());
  const onSuccess = async () => {
    const controller = await getSecretsController();
    controller.runReferralMigration();
    await appendBottomTabs(true);
  };
  await setRoot([screenAs('root', idOnStack('firsttime'), 'firsttime', { mustRestore, onSuccess })]);
}

const tab = (look: Omit<Tab, 'stack'>, screen: ShownScreen): Tab => ({ ...look, stack: [screen] });

/** A first screen comes before what it doesn't need. */
export const QUIET_TIME = 3_000;

const followPush = () =>
  startPush(({ userId, enabled }) => {
    if (userId) statusStore.oneSignalId = userId;
    statusStore.notificationEnabled = enabled;
  });

let wasOpen = false;

/** The lock, and notifications: the user is asked about them only in a wallet of their own. */
function beginWithFirstOpenWallet() {
  if (wasOpen) return;
  wasOpen = true;
  onAppStateChange(handleAppStateChange);
  setTimeout(followPush, QUIET_TIME);
}

/** `isFirstTime` is true for a wallet that was made or restored just now. */
async function appendBottomTabs(isFirstTime = false) {
  const { dispatch } = store;
  for (const load of [syncLanguages, fetchSystemData, loadReview, loadPorfolioBanners]) {
    dispatch(load()).catch((error) => logError('navigation_error', error));
  }
  await setRoot({
    tabs: [
      tab(
        { title: t('tabs.feed'), icon: 'feed', iconSize: 20, testID: 'menu-feed-button' },
        screenAs('tab', scenes.feedScreenID, 'feed'),
      ),
      tab(
        { title: t('tabs.browser'), icon: 'dapps', iconSize: 20, testID: 'menu-browser-button' },
        screenAs('tab', scenes.tronWebBrowserID, 'tronwebview'),
      ),
      tab(
        { title: t('tabs.home'), icon: 'wallet', iconSize: 20, testID: 'menu-home-button' },
        screenAs('tab', scenes.homeId, 'home', { isFirstTime }),
      ),
      tab(
        { title: t('tabs.swap'), icon: 'exchange', iconSize: 22, testID: 'menu-swap-button' },
        screenAs('tab', scenes.swapScreenId, 'Swap'),
      ),
      tab(
        { title: t('tabs.settings'), icon: 'menu', iconSize: 20, testID: 'menu-settings-button' },
        screenAs('tab', scenes.settingsID, 'settings'),
      ),
    ],
    selected: scenes.homeTabIndex,
  });
  beginWithFirstOpenWallet();
}
