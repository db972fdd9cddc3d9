/** One function for each way of showing a screen. Screens are handed the ones that they may need. */
import { openLink } from '@/platform/links';
import { dismissAllModals, mergeOptions, selectTab } from '@/platform/navigation/navigation';
import type { CreateAccountOptions } from '@/scenes/accounts/types';
import type { BalanceNavigate } from '@/scenes/balance/actions';
import type { TransactionDetailsOptions } from '@/scenes/details/TransactionDetails';
import type { SelectAccountsOptions } from '@/scenes/pickers/selectAccountsOptions';
import { scenes } from '@/scenes/scenes';
import type { SendScreenOptions } from '@/scenes/send/SendScreen';
import type { TransactionResultOptions } from '@/scenes/send/TransactionResultScreen';
import type { BackupWalletOptions } from '@/scenes/settings/BackupWalletScreen';
import type { SeedSaveOptions } from '@/scenes/settings/SeedSaveScreen';
import type { AllTokensOptions } from '@/scenes/shared/CoinSelectorList';
import type { SelectAssetOptions } from '@/scenes/swap/SelectAssetModal';
import type { SwapConfirmationOptions } from '@/scenes/swap/SwapConfirmation';
import type { NewsArticle } from '@/services/cms/records';
import type { ContactFormOptions } from '@/store/openers';
import { setSelectAccountCoins } from '@/store/slices/selectAccounts';
import { changeAccount, loadAccounts, setToken } from '@/store/slices/staking';
import { store } from '@/store/store';
import { modalOverModal, modalScene, openStackModal, tryPopToRoot } from './navigation';
import { pinModal } from './pinOverlays';

/**
 * modalOverModal keeps its own wait, apart from modalScene's, so a press made right after the
 * modal below was opened isn't taken for a second tap.
 */
export const openAllTokens = (options: AllTokensOptions) => modalOverModal(scenes.allTokens, { ...options, scenes });

export function openSelectAccounts(options: SelectAccountsOptions) {
  // Runs on each call, also when modalScene then swallows the call as a double tap and opens
  // nothing.
  store.dispatch(setSelectAccountCoins());
  modalScene(scenes.selectAccounts, { ...options, scenes });
}

export const transactionResultModal = (options: TransactionResultOptions) =>
  modalScene(scenes.transactionResultID, { ...options });

/**
 * The openers stand after the spread, so an option of the same name can't replace them. This
 * screen shares one wait with the others that go through modalScene: of two quick calls, even for
 * different screens, the second shows nothing.
 */
export const sendModal = (options: SendScreenOptions = {}) =>
  modalScene(scenes.sendID, { ...options, scenes, pinModal, transactionResultModal });

/** Links to pages come from outside: nothing else may open in a page's place. */
async function openPage(url: string) {
  // URL turns the scheme into lower case and keeps its colon, so "HTTPS:" passes as "https:",
  // while "tel:" is refused. Text that can't be parsed makes the constructor throw, so it isn't
  // opened either.
  if (!['https:', 'http:'].includes(new URL(url).protocol)) throw new Error('This is no page of the web');
  await openLink(url);
}

/** Pages open in the phone's own browser. */
export async function onOpenLinkOnBrowser(url: string) {
  // An empty address is passed over quietly; in openPage it would throw.
  if (url) await openPage(url);
}

/** In the phone's own browser. The screens that led there are done: the wallet goes on at home. */
async function openCheckout(url: string) {
  // Comes before the clean-up: when the address is refused, this throws, and the user keeps the
  // screens and modals that led here.
  await openPage(url);
  // A failure in here is caught, and logged unless there was just nothing to pop, so the steps
  // below still run.
  await tryPopToRoot(scenes.homeId);
  await selectTab(scenes.homeTabIndex);
  await dismissAllModals();
}

export const openBuyCryptoModal = () => openStackModal(scenes.buyCryptoID, { openCheckout, onOpenLinkOnBrowser });

/** Buys the selected asset. */
const openCryptoPaymentModal = (props: object) => openStackModal(scenes.BuyPaymentID, { ...props, openCheckout });

export const openTransactionDetailModal = (options: TransactionDetailsOptions) =>
  modalScene(scenes.transactionDetailID, {
    ...options,
    ...{ pinModal, openContactForm, transactionResultModal, onOpenLinkOnBrowser },
  });

/**
 * The article's fields become the screen's props and are spread after the stack's own navigate and
 * scenes, so a field with one of these names would replace it. goBack is set last and can't be
 * replaced.
 */
export const openArticleModal = (article: NewsArticle) =>
  openStackModal(scenes.articleID, { ...article, onOpenLinkOnBrowser });

export const openTokenSearchModal = () => openStackModal(scenes.tokenSearchID);

export const openDistributionModal = () => openStackModal(scenes.distributionID);

const rateTokenModal = (props: object) => openStackModal(scenes.rateToken, { ...props });

export const receiveModal = (props: object = {}) => openStackModal(scenes.receive, { ...props });

export const requestModal = (props: object = {}) => openStackModal(scenes.request, { ...props });

/** Without a payer among the options, the user chooses one. */
export const qrCodePaymentModal = (options: object) =>
  modalScene(scenes.qrcodePayment, { ...options, scenes, pinModal, transactionResultModal, openSelectAccounts });

/**
 * The payment and send screens open as modals above this stack, which stays open beneath them.
 */
export const scanPayModal = (props: object = {}) =>
  openStackModal(scenes.scanPayID, { ...props, qrCodePaymentModal, sendModal, onOpenLinkOnBrowser });

/**
 * Not exported: balanceActions leads here under 'freeze', so the props are the ones given to
 * balanceNavigate.
 */
const freezeModal = (props: object) => openStackModal(scenes.freezeID, { ...props, pinModal });

const voteModal = (props: object) => openStackModal(scenes.voteID, { ...props, pinModal });

export const openBackupWalletModal = (options: BackupWalletOptions) =>
  openStackModal(scenes.backupWalletID, { ...options });

export const openSeedSaveModal = (options: SeedSaveOptions) => openStackModal(scenes.seedSaveID, { ...options });

export const openContactForm = (options: ContactFormOptions) => modalScene(scenes.formContactID, { ...options });

const createAccountModal = (options: CreateAccountOptions) =>
  modalScene(scenes.createAccountID, { ...options, scenes, pinModal });

/**
 * The menu gets createAccountModal as a prop. That function isn't exported, so this is its way out
 * of the module.
 */
export const insertAccountModal = (options: Pick<CreateAccountOptions, 'navigateToBalance'>) =>
  modalScene(scenes.insertAccountID, { ...options, createAccountModal });

export const openSelectAsset = (options: SelectAssetOptions) => openStackModal(scenes.selectAssetList, { ...options });

export const openSwapConfirmationModal = (options: SwapConfirmationOptions) =>
  openStackModal(scenes.swapConfirmation, { ...options });

/** The balance of the selected asset, wherever the user is. */
export async function showBalance() {
  // Home's stack goes back to its first screen before that screen is told to open the balance;
  // otherwise screens pushed earlier could still lie above it.
  await tryPopToRoot(scenes.homeId);
  await mergeOptions(scenes.homeId, { currentTabIndex: scenes.homeTabIndex, passProps: { openBalance: true } });
  // The modals go last, when the home tab has already been asked for the balance beneath them.
  await dismissAllModals();
}

export const openStakingModal = () =>
  openStackModal(scenes.stakingID, { pinModal, transactionResultModal, onOpenLinkOnBrowser });

/** The selected account's stake of the selected asset. */
function openStakingDetailModal(props: object) {
  // One snapshot serves the whole function, so the token and the address belong together even
  // though the dispatches below change the store.
  const { assetControl, staking } = store.getState();
  const token = staking.stakingTokenList.find(({ id }) => id === assetControl.selectedAsset.get('id'));
  // An asset that isn't in the staking list, or a list that is still empty, opens nothing and
  // leaves the store as it was.
  if (!token) return;
  // The token and the account reach the staking screen through the store, as the props added below
  // name neither. They are therefore set before the screen opens.
  store.dispatch(loadAccounts(token.id));
  store.dispatch(changeAccount(token.id, assetControl.currentAddress));
  store.dispatch(setToken(token));
  openStackModal(scenes.stakingWithdrawID, { ...props, pinModal, transactionResultModal });
}

/** What the balance screen's tiles and others lead to, by action. A tile shows once its action stands here. */
const balanceActions: Partial<Record<string, (props: object) => void>> = {
  send: sendModal,
  receive: receiveModal,
  request: requestModal,
  scan: scanPayModal,
  qrCodePayment: qrCodePaymentModal,
  freeze: freezeModal,
  votes: voteModal,
  rateToken: rateTokenModal,
  staking: openStakingDetailModal,
  buyCrypto: openCryptoPaymentModal,
};

/**
 * A function that also carries opens(), so a screen can ask whether an action exists before it
 * draws a tile. opens('send') is true. An action without an entry, such as 'stake', gives false,
 * and calling it does nothing.
 */
export const balanceNavigate: BalanceNavigate = Object.assign(
  (action: string, props: object = {}) => balanceActions[action]?.(props),
  { opens: (action: string) => action in balanceActions },
);
