/** Opens screens that need more than a call of `open`, for example because the store has to be updated first. */
import { logError } from '@/config/logging';
import { open, push, type ScreenOptions } from '@/navigation/open';
import { scenes } from '@/navigation/scenes';
import { deviceOS } from '@/platform/device';
import { dismissAllModals, mergeOptions, popToRoot } from '@/platform/navigation/navigation';
import { setSelectedAsset } from './slices/assetControl';
import { setSelectAccountCoins } from './slices/selectAccounts';
import { changeAccount, loadAccounts, setToken } from './slices/staking';
import { store } from './store';

/**
 * Closes all screens except the first in the stack that contains the screen `componentId`. Does nothing if no other
 * screen is open.
 */
export async function tryPopToRoot(componentId: string) {
  try {
    await popToRoot(componentId);
  } catch (error) {
    if ((error as Error).message !== 'Nothing to pop') logError('pelora_swap_try_pop_to_root', error);
  }
}

async function selectHome() {
  await tryPopToRoot(scenes.homeId);
  await mergeOptions(scenes.homeId, { currentTabIndex: scenes.homeTabIndex });
}

/** Closes all other screens and shows the first screen of the home tab. */
export async function goHome() {
  await selectHome();
  await dismissAllModals();
}

/** Opens the browser for decentralised apps, at its start page or at a given page. */
export const tronWebBrowserModal = (options?: ScreenOptions<'tronwebview.tronwebbrowser'>) =>
  open('tronwebview.tronwebbrowser', options);

/**
 * Throws if a URL isn't that of a web page. The URLs come from outside the app, and one with another scheme, such as
 * "javascript:", could run code or open another app.
 */
function assertPage(url: string) {
  if (!['https:', 'http:'].includes(new URL(url).protocol)) throw new Error('This is no page of the web');
}

/**
 * Opens a web page in the wallet's browser. When the user closes the page, the home screen is shown, or, if
 * `goToPortfolio` is false, the screen from which the page was opened. If `showHeader` is false, the browser hides its
 * address bar.
 */
export async function onOpenLinkOnBrowser(url: string, goToPortfolio = true, showHeader = true) {
  if (!url) return;
  assertPage(url);
  tronWebBrowserModal({ dapp: { url }, goToPortfolio, showHeader });
}

/**
 * Opens a web page in the system's own browser view instead of the wallet's browser. Then shows the home screen,
 * because the user is done with the screens that led to the page. @public
 */
export async function peloraBrowserSafari({ url }: { url: string }) {
  const { RNCorvaneBrowser } = await import('@/platform/pageView/RNCorvaneBrowser');
  await RNCorvaneBrowser.openSafari(url);
  await goHome();
}

/** @public */
export async function onOpenLinkOnSafari(url: string) {
  if (url) await peloraBrowserSafari({ url });
}

/**
 * Opens the checkout page for a card payment. On iPhones, uses the system's own browser view, because Apple Pay doesn't
 * work in the wallet's browser.
 */
export const openCheckout = (url: string) =>
  deviceOS === 'ios' ? onOpenLinkOnSafari(url) : onOpenLinkOnBrowser(url, true, false);

export function openSelectAccounts(options: ScreenOptions<'SelectAccounts'>) {
  store.dispatch(setSelectAccountCoins());
  open('SelectAccounts', options);
}

/**
 * Selects an asset and one of its accounts, and opens the balance screen. Resolves with false if the asset can't be
 * selected.
 */
export const openBalance = ({ id, address }: { id: string; address?: string }, options?: ScreenOptions<'balance'>) =>
  store.dispatch(setSelectedAsset(id, address)).then(
    () => push(scenes.homeId, 'balance', options).then(() => true),
    () => false, // `setSelectedAsset` has logged the error.
  );

/** Closes all other screens and shows the balance of the selected asset. */
export async function showBalance() {
  await selectHome();
  const id = store.getState().assetControl.selectedAsset.get('id');
  if (id) await openBalance({ id }, { forceUpdateBalance: true });
  await dismissAllModals();
}

/** Shows what the selected account has staked of the selected asset. Does nothing if the asset can't be staked. */
function openStakingDetailModal() {
  const { assetControl, staking } = store.getState();
  const token = staking.stakingTokenList.find(({ id }) => id === assetControl.selectedAsset.get('id'));
  if (!token) return;
  store.dispatch(loadAccounts(token.id));
  store.dispatch(changeAccount(token.id, assetControl.currentAddress));
  store.dispatch(setToken(token));
  open('StakingWithdraw');
}

/** The actions that the balance screen offers for the selected asset. Each function opens the screen for its action. */
const balanceActions = {
  send: (options?: ScreenOptions<'send'>) => open('send', options),
  receive: () => open('ReceiveScreen'),
  request: () => open('RequestScreen'),
  scan: () => open('scanPay'),
  browser: tronWebBrowserModal,
  qrCodePayment: (options: ScreenOptions<'QRCodePayment'>) => open('QRCodePayment', options),
  freeze: () => open('freeze'),
  votes: () => open('votes'),
  rateToken: (options: ScreenOptions<'RateToken'>) => open('RateToken', options),
  staking: openStakingDetailModal,
  buyCrypto: () => open('BuyPayment'),
};

type Actions = typeof balanceActions;

export function balanceNavigate<Name extends keyof Actions>(action: Name, ...options: Parameters<Actions[Name]>) {
  (balanceActions[action] as (...given: Parameters<Actions[Name]>) => void)(...options);
}

/** @public */
export const openSelectCryptoModal = (options: ScreenOptions<'SelectCryptoCurrency'>) =>
  open('SelectCryptoCurrency', options);
/** @public */
export const appUpdateAvailable = (options: ScreenOptions<'AppUpdateAvailable'>) => open('AppUpdateAvailable', options);
/** @public */
export const tokenListModal = (options?: ScreenOptions<'tokenList'>) => open('tokenList', options);
/** @public */
export const openPortfolioTokenList = (options?: ScreenOptions<'portifolioTokenList'>) =>
  open('portifolioTokenList', options);
/** @public */
export const openSelectTokenModal = (options: ScreenOptions<'selectTokenModal'>) => open('selectTokenModal', options);

/**
 * Shows the details of a token. The screens for sending and receiving use the selected asset, so the token is selected
 * before one of them is opened. @public
 */
export const openParticipateStackModal = (options: ScreenOptions<'participateinfo'>) =>
  open('participateinfo', {
    onPress: (action, assetId) =>
      store.dispatch(setSelectedAsset(assetId)).then(
        () => (action === 'send' || action === 'receive') && balanceNavigate(action),
        () => {}, // `setSelectedAsset` has logged the error.
      ),
    ...options,
  });

/** Shows a TRON transaction that was created outside of the wallet, so that the user can sign it. @public */
export const openSubmitTransactionModal = (options: ScreenOptions<'submittransaction'>) =>
  open('submittransaction', options);
