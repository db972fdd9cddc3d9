/** The ways to screens that take more than `open`: a word to the store before, or several steps. */
import { logError } from '@/config/logging';
import { open, push, type ScreenOptions } from '@/navigation/open';
import { scenes } from '@/navigation/scenes';
import { deviceOS } from '@/platform/device';
import { dismissAllModals, mergeOptions, popToRoot } from '@/platform/navigation/navigation';
import { setSelectedAsset } from './slices/assetControl';
import { setSelectAccountCoins } from './slices/selectAccounts';
import { changeAccount, loadAccounts, setToken } from './slices/staking';
import { store } from './store';

/** Back to the first screen of the stack that holds the component. */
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

/** To the first screen of the home tab, out of whatever is open. */
export async function goHome() {
  await selectHome();
  await dismissAllModals();
}

/** The browser for decentralised apps: at its start page, or at a page. */
export const tronWebBrowserModal = (options?: ScreenOptions<'tronwebview.tronwebbrowser'>) =>
  open('tronwebview.tronwebbrowser', options);

/** Links to pages come from outside: nothing else may open in a page's place. */
function assertPage(url: string) {
  if (!['https:', 'http:'].includes(new URL(url).protocol)) throw new Error('This is no page of the web');
}

/**
 * Closing the page leads home, or back to the screen that opened it. Without a header it stands alone: the user can read
 * it, and leave.
 */
export async function onOpenLinkOnBrowser(url: string, goToPortfolio = true, showHeader = true) {
  if (!url) return;
  assertPage(url);
  tronWebBrowserModal({ dapp: { url }, goToPortfolio, showHeader });
}

/** In the system's own browser view. The screens that led there are done: the wallet goes on at home. @public */
export async function peloraBrowserSafari({ url }: { url: string }) {
  const { RNCorvaneBrowser } = await import('@/platform/pageView/RNCorvaneBrowser');
  await RNCorvaneBrowser.openSafari(url);
  await goHome();
}

/** @public */
export async function onOpenLinkOnSafari(url: string) {
  if (url) await peloraBrowserSafari({ url });
}

/** An iPhone pays with its own wallet in its own browser alone. */
export const openCheckout = (url: string) =>
  deviceOS === 'ios' ? onOpenLinkOnSafari(url) : onOpenLinkOnBrowser(url, true, false);

export function openSelectAccounts(options: ScreenOptions<'SelectAccounts'>) {
  store.dispatch(setSelectAccountCoins());
  open('SelectAccounts', options);
}

/** The balance of an asset, which becomes the wallet's selection, with one of its accounts. False when that failed. */
export const openBalance = ({ id, address }: { id: string; address?: string }, options?: ScreenOptions<'balance'>) =>
  store.dispatch(setSelectedAsset(id, address)).then(
    () => push(scenes.homeId, 'balance', options).then(() => true),
    () => false, // Logged where it failed.
  );

/** The balance of the selected asset, wherever the user is. */
export async function showBalance() {
  await selectHome();
  const id = store.getState().assetControl.selectedAsset.get('id');
  if (id) await openBalance({ id }, { forceUpdateBalance: true });
  await dismissAllModals();
}

/** The selected account's stake of the selected asset. */
function openStakingDetailModal() {
  const { assetControl, staking } = store.getState();
  const token = staking.stakingTokenList.find(({ id }) => id === assetControl.selectedAsset.get('id'));
  if (!token) return;
  store.dispatch(loadAccounts(token.id));
  store.dispatch(changeAccount(token.id, assetControl.currentAddress));
  store.dispatch(setToken(token));
  open('StakingWithdraw');
}

/** What can be done with the selected asset. */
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

/** What is sent or received is the wallet's selection: the asset becomes it first. @public */
export const openParticipateStackModal = (options: ScreenOptions<'participateinfo'>) =>
  open('participateinfo', {
    onPress: (action, assetId) =>
      store.dispatch(setSelectedAsset(assetId)).then(
        () => (action === 'send' || action === 'receive') && balanceNavigate(action),
        () => {}, // Logged where it failed.
      ),
    ...options,
  });

/** For a TRON transaction that was made elsewhere. @public */
export const openSubmitTransactionModal = (options: ScreenOptions<'submittransaction'>) =>
  open('submittransaction', options);
