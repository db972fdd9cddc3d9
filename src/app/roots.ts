/** The wallet's three faces: loading, setting up a wallet, and the five tabs of an open one. */
import { logError } from '@/config/logging';
import { USER_PRIVACY } from '@/config/storageKeys';
import { t } from '@/i18n/translator';
import { onAppStateChange } from '@/platform/appState';
import { dismissModal, type ScreenProps, setRoot, showModal, type Tab } from '@/platform/navigation/navigation';
import { startPush } from '@/platform/push';
import { restartApp } from '@/platform/restart';
import { scenes } from '@/scenes/scenes';
import { fetchSystemData, loadGlobalCurrency } from '@/store/slices/globals';
import { loadPorfolioBanners } from '@/store/slices/portfolio';
import { findOutstandingTokens } from '@/store/slices/restore';
import { loadReview } from '@/store/slices/review';
import { syncLanguages } from '@/store/slices/translations';
import { store } from '@/store/store';
import { keyValueStorage } from '@/wallet/keyValueStorage';
import { getSecretsController, tryToOpenStore } from '@/wallet/secretsController';
import { statusStore } from '@/wallet/status/statusStore';
import { StackState } from './navigation';
import {
  balanceNavigate,
  insertAccountModal,
  onOpenLinkOnBrowser,
  openAllTokens,
  openArticleModal,
  openBackupWalletModal,
  openBuyCryptoModal,
  openContactForm,
  openDistributionModal,
  openSeedSaveModal,
  openSelectAccounts,
  openSelectAsset,
  openStakingModal,
  openSwapConfirmationModal,
  openTokenSearchModal,
  openTransactionDetailModal,
  showBalance,
} from './openers';
import { handleAppStateChange, leaveLock, lockPinModal, pinModal } from './pinOverlays';

/** Shows what the wallet begins with: the lock, or the way to a new wallet. */
export async function appInit() {
  await store.dispatch(loadGlobalCurrency());
  await setRoot([{ id: scenes.loadingID, name: scenes.loadingID, props: {} }]);
  if (statusStore.isActive) {
    await lockPinModal({ testInput: tryToOpenStore, onSuccess: openWallet });
  } else if (await keyValueStorage.json<unknown>(USER_PRIVACY)) {
    await showFirstTimeRoot();
  } else {
    await privacyPolicyModal(() => showFirstTimeRoot());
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

const POLICY = 'corvane.polcy';

export const privacyPolicyModal = (onAccepted: () => Promise<void>) => {
  const onSuccess = async () => {
    await dismissModal(POLICY);
    await onAccepted();
  };
  return showModal({ id: POLICY, stack: [{ id: POLICY, name: scenes.privacyPolicyID, props: { onSuccess } }] });
};

/** A wallet that was open may still be at work: then the app starts anew and arrives here from its first lock. */
export async function restoreLostWallet() {
  if (wasOpen) return restartApp();
  await leaveLock();
  await showFirstTimeRoot(true);
}

/** A lost wallet can only be restored: nothing takes its place until there are words. */
export async function showFirstTimeRoot(mustRestore = false) {
  await store.dispatch(loadGlobalCurrency());
  const stack = new StackState(scenes.firstTimeID);
  const onSuccess = async () => {
    const controller = await getSecretsController();
    controller.runReferralMigration();
    await appendBottomTabs(true);
  };
  await setRoot([
    { id: stack.rootId, name: scenes.firstTimeID, props: stack.getProps({ mustRestore, pinModal, onSuccess }) },
  ]);
}

/** Screens that are still to come say so. */
const tab = (
  look: Omit<Tab, 'stack'>,
  id: string,
  name: string = scenes.notHereYetID,
  props: ScreenProps = {},
): Tab => ({
  ...look,
  stack: [{ id, name, props: { scenes, icon: look.icon, ...props } }],
});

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
export async function appendBottomTabs(isFirstTime = false) {
  const { dispatch } = store;
  for (const load of [syncLanguages, fetchSystemData, loadReview, loadPorfolioBanners]) {
    dispatch(load()).catch((error) => logError('navigation_error', error));
  }
  await setRoot({
    tabs: [
      tab(
        { title: t('tabs.feed'), icon: 'feed', iconSize: 20, testID: 'menu-feed-button' },
        scenes.feedScreenID,
        scenes.feedName,
        { openAllTokens, openArticleModal },
      ),
      tab(
        { title: t('tabs.browser'), icon: 'dapps', iconSize: 20, testID: 'menu-browser-button' },
        scenes.tronWebBrowserID,
      ),
      tab(
        { title: t('tabs.home'), icon: 'wallet', iconSize: 20, testID: 'menu-home-button' },
        scenes.homeId,
        scenes.homeName,
        {
          balanceNavigate,
          addAccount: insertAccountModal,
          openSelectAccounts,
          openAllTokens,
          openTransactionDetailModal,
          openTokenSearchModal,
          openDistributionModal,
          openStakingModal,
          openBuyCryptoModal,
          onOpenLinkOnBrowser,
          pinModal,
          isFirstTime,
        },
      ),
      tab(
        { title: t('tabs.swap'), icon: 'exchange', iconSize: 22, testID: 'menu-swap-button' },
        scenes.swapScreenId,
        scenes.swapName,
        { openSelectAsset, openSwapConfirmationModal, navigateToTransactionList: showBalance, pinModal },
      ),
      tab(
        { title: t('tabs.settings'), icon: 'menu', iconSize: 20, testID: 'menu-settings-button' },
        scenes.settingsID,
        scenes.settingsID,
        {
          ...{ pinModal, openContactForm, openBackupWalletModal, openSeedSaveModal },
          ...{ openBuyCryptoModal, onOpenLinkOnBrowser },
        },
      ),
    ],
    selected: scenes.homeTabIndex,
  });
  beginWithFirstOpenWallet();
}
