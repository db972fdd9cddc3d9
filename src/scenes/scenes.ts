/** The names under which screens are registered, and the ids of those that others address. */
import { appManifest } from '@/config/manifest';

const named = <Name extends string>(name: Name) => `${appManifest.name}.${name}` as const;

export const scenes = {
  loadingID: named('loading'),
  pinID: named('pin'),
  privacyPolicyID: named('privacypolicy'),
  notHereYetID: named('notHereYet'),

  // Setting up a wallet
  firstTimeID: named('firsttime'),
  createSeedID: named('createseed'),
  verifySeed: named('VerifySeed'),
  seedRestoreID: named('seedrestore'),
  addReferralCode: named('addReferralCode'),
  addBiometry: named('addBiometry'),
  securityModal: named('SecurityModal'),

  // Home and balances
  homeName: named('home'),
  balanceName: named('balance'),
  selectAccounts: named('SelectAccounts'),
  selectAccountsPay: named('selectAccountsPay'),
  allTokens: named('AllTokens'),
  transactionDetailID: named('transactiondetail'),
  rateToken: named('RateToken'),
  tokenSearchID: named('tokensearch'),
  distributionID: named('distribution'),

  // More accounts
  insertAccountID: named('insertAccount'),
  createAccountID: named('createAccount'),

  // Sending and receiving
  sendID: named('send'),
  transactionResultID: named('transactionresult'),
  receive: named('ReceiveScreen'),
  request: named('RequestScreen'),
  scanPayID: named('scanPay'),
  qrcodePayment: named('QRCodePayment'),

  // TRON: resources and votes
  freezeID: named('freeze'),
  unfreezeID: named('unfreeze'),
  submitFreeze: named('submitFreeze'),
  voteID: named('votes'),
  submitVotesID: named('submitVotes'),

  // Staking
  stakingID: named('StakingHome'),
  stakingStepOneID: named('StakingStepOne'),
  stakingDetailsID: named('StakingDetails'),
  stakingWithdrawID: named('StakingWithdraw'),
  stakingSubmitClaimID: named('StakingSubmitClaim'),
  stakingSubmitUnfreezeID: named('StakingSubmitUnfreeze'),
  stakingSubmitWithdrawID: named('StakingSubmitWithdraw'),

  // Swapping
  swapName: named('Swap'),
  selectAssetList: named('SelectAssetModal'),
  swapConfirmation: named('SwapConfirmationScreen'),
  swapFinish: named('SwapFinishScreen'),

  // Buying with a card
  buyCryptoID: named('BuyCrypto'),
  BuyPaymentID: named('BuyPayment'),
  PaymentOrderDetailID: named('PaymentOrderDetail'),

  // News
  feedName: named('feed'),
  articleID: named('article'),

  // Settings
  addressBookID: named('addressbook'),
  formContactID: named('addressbook.addcontact'),
  referralID: named('referral'),
  aboutID: named('about'),
  backupWalletID: named('backupWallet'),
  seedSaveID: named('seedsave'),

  // Ids of the tabs' first screens
  feedScreenID: 'feedScreenID',
  tronWebBrowserID: 'tronwebrowserhome',
  homeId: 'homeScreen',
  swapScreenId: 'swapScreen',
  settingsID: named('settings'),

  notificationTabIndex: 0,
  browserTabIndex: 1,
  homeTabIndex: 2,
  swapTabIndex: 3,
  menuTabIndex: 4,
} as const;

export type Scenes = typeof scenes;

/** What a screen on a stack is given to move about. Screens never show one another directly. */
export interface StackProps {
  componentId: string;
  scenes: Scenes;
  /** Puts a registered screen on the stack. */
  navigate(name: string, props?: object): Promise<void>;
  /** Back to the screen below; the first screen of a modal closes it. */
  goBack(): void;
}
