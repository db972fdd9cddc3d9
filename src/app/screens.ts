/**
 * The table of all screens. To add a screen, write a module whose default export is the component, and add a line here:
 *
 *     receipt: { as: 'modal', load: () => import('@/scenes/send/ReceiptScreen') },
 *
 * Then `open('receipt', { hash })` shows the screen. For a screen that is declared as `pushed`, use `push(componentId,
 * 'receipt', { hash })`. Both functions take the component's properties (src/navigation/open.ts).
 *
 * A browser fetches the module shortly after the app starts, or sooner if the screen is opened before that. The tabs
 * are listed in src/app/openWallet.ts.
 */
import type { ScreenEntry } from '@/navigation/open';

/**
 * Importing this table runs no screen module, because each `import()` sits inside a function and
 * starts only when `load` is called. `as const` keeps the exact keys and `as` values, so `keyof
 * typeof screens` is a union of the names and not just `string`, while `satisfies` still checks
 * each entry against `ScreenEntry`. `findScreen` looks names up here by exact spelling, including
 * upper and lower case, and a name that isn't a key makes it throw a TypeError at once, not a
 * `MissingFile`. The `load` functions are created once, so they can also serve as stable keys for
 * the `WeakMap` in `screenModules.ts`.
 */
export const screens = {
  loading: { as: 'root', isFirst: true, ownsDisplay: true, load: () => import('./LoadingScreen') },
  pin: { as: 'overlay', isFirst: true, load: () => import('@/scenes/pin/PinScreen') },

  // The tabs
  home: { as: 'tab', load: () => import('@/scenes/home/Home') },
  feed: { as: 'tab', load: () => import('@/scenes/feed/Feed') },
  tronwebview: { as: 'tab', load: () => import('@/scenes/browser/BrowserTabScreen') },
  Swap: { as: 'tab', load: () => import('@/scenes/swap/SwapScreen') },
  settings: { as: 'tab', load: () => import('@/scenes/settings/SettingsScreen') },

  // Setting up a wallet
  privacypolicy: { as: 'root', isFirst: true, load: () => import('@/scenes/onboarding/PrivacyPolicyScreen') },
  firsttime: { as: 'root', isFirst: true, load: () => import('@/scenes/onboarding/FirstTimeScreen') },
  createseed: { as: 'pushed', load: () => import('@/scenes/onboarding/CreateSeedScreen') },
  VerifySeed: { as: 'pushed', ownsDisplay: true, load: () => import('@/scenes/onboarding/VerifySeed') },
  seedrestore: { as: 'pushed', load: () => import('@/scenes/onboarding/SeedRestoreScreen') },
  addReferralCode: { as: 'pushed', load: () => import('@/scenes/onboarding/AddReferralCodeScreen') },
  addBiometry: { as: 'pushed', load: () => import('@/scenes/onboarding/AddBiometryScreen') },
  SecurityModal: { as: 'pushed', ownsDisplay: true, load: () => import('@/scenes/security/SecurityModal') },

  // Home and balances
  balance: { as: 'pushed', load: () => import('@/scenes/balance/BalanceScreen') },
  SelectAccounts: {
    as: ['modal', 'pushed'],
    ownsDisplay: true,
    // One `load` serves both ways of showing this screen. `findScreen` caches by name and not by
    // the value of `as`, so after the module has been loaded for the modal, the pushed screen gets
    // the same component at once.
    load: () => import('@/scenes/pickers/SelectAccounts'),
  },
  selectAccountsPay: { as: 'pushed', ownsDisplay: true, load: () => import('@/scenes/pickers/SelectAccountsPay') },
  AllTokens: { as: 'stackModal', ownsDisplay: true, load: () => import('@/scenes/pickers/AllTokens') },
  transactiondetail: { as: 'modal', load: () => import('@/scenes/details/TransactionDetails') },
  RateToken: { as: 'stackModal', ownsDisplay: true, load: () => import('@/scenes/market/RateTokenScreen') },
  tokensearch: { as: 'stackModal', load: () => import('@/scenes/tokens/TokenFilterScreen') },
  distribution: { as: 'stackModal', ownsDisplay: true, load: () => import('@/scenes/tokens/DistributionScreen') },
  participateinfo: { as: 'stackModal', load: () => import('@/scenes/tokens/TokenDetailScreen') },
  tokenList: { as: 'stackModal', load: () => import('@/scenes/tokens/TokenList') },
  portifolioTokenList: {
    as: 'stackModal',
    ownsDisplay: true,
    // The key and the path are independent. Callers pass `portifolioTokenList` exactly as it is
    // spelled here, so renaming the key means changing them too, whereas moving the module changes
    // only this path.
    load: () => import('@/scenes/tokens/PortfolioTokenList'),
  },
  selectTokenModal: { as: 'stackModal', ownsDisplay: true, load: () => import('@/scenes/tokens/SelectTokenModal') },

  // More accounts
  insertAccount: { as: 'modal', load: () => import('@/scenes/accounts/AddAccountMenu') },
  createAccount: { as: 'modal', load: () => import('@/scenes/accounts/CreateAccount') },

  // Sending and receiving
  send: { as: 'modal', load: () => import('@/scenes/send/SendScreen') },
  transactionresult: {
    as: ['modal', 'pushed'],
    ownsDisplay: true,
    // The module needs a default export, because `findScreen` stores and returns `file.default`.
    // Its cast through `unknown` drops the module's own type, so the compiler wouldn't notice a
    // missing default export there.
    load: () => import('@/scenes/send/TransactionResultScreen'),
  },
  ReceiveScreen: { as: 'stackModal', ownsDisplay: true, load: () => import('@/scenes/receive/ReceiveScreen') },
  RequestScreen: { as: 'stackModal', ownsDisplay: true, load: () => import('@/scenes/payments/RequestScreen') },
  scanPay: { as: 'stackModal', load: () => import('@/scenes/payments/ScanPayScreen') },
  QRCodePayment: { as: 'modal', ownsDisplay: true, load: () => import('@/scenes/payments/QRCodePayment') },

  // TRON: resources and votes
  freeze: { as: 'stackModal', load: () => import('@/scenes/resources/FreezeScreen') },
  unfreeze: { as: 'pushed', load: () => import('@/scenes/resources/UnfreezeScreen') },
  submitFreeze: { as: 'pushed', load: () => import('@/scenes/resources/SubmitFreezeScreen') },
  votes: { as: 'stackModal', load: () => import('@/scenes/votes/VotesScreen') },
  submitVotes: { as: 'pushed', load: () => import('@/scenes/votes/SubmitVotesScreen') },

  submittransaction: {
    as: 'stackModal',
    // If this import fails, `findScreen` rejects with a `MissingFile` whose message is
    // `submittransaction` and whose `cause` is the original error. Nothing is cached in that case,
    // so the next request calls `load` again.
    load: () => import('@/scenes/submitTransaction/SubmitTransaction'),
  },

  // Staking
  StakingHome: { as: 'stackModal', load: () => import('@/scenes/staking/StakingHome') },
  StakingWithdraw: { as: ['stackModal', 'pushed'], load: () => import('@/scenes/staking/StakingWithdraw') },
  StakingStepOne: { as: 'pushed', load: () => import('@/scenes/staking/StakingStepOne') },
  StakingDetails: { as: 'pushed', load: () => import('@/scenes/staking/StakingDetails') },
  StakingSubmitClaim: { as: 'pushed', load: () => import('@/scenes/staking/StakingSubmitClaim') },
  StakingSubmitUnfreeze: { as: 'pushed', load: () => import('@/scenes/staking/StakingSubmitUnfreeze') },
  StakingSubmitWithdraw: { as: 'pushed', load: () => import('@/scenes/staking/StakingSubmitWithdraw') },

  // Swapping
  SelectAssetModal: { as: 'stackModal', load: () => import('@/scenes/swap/SelectAssetModal') },
  SwapConfirmationScreen: { as: 'stackModal', load: () => import('@/scenes/swap/SwapConfirmation') },
  SwapFinishScreen: { as: 'pushed', load: () => import('@/scenes/swap/SwapFinish') },

  // Buying with a card
  BuyCrypto: { as: 'stackModal', ownsDisplay: true, load: () => import('@/scenes/buyCrypto/BuyCrypto') },
  BuyPayment: { as: ['stackModal', 'pushed'], ownsDisplay: true, load: () => import('@/scenes/buyCrypto/BuyPayment') },
  SelectCryptoCurrency: { as: 'stackModal', load: () => import('@/scenes/buyCrypto/SelectCryptoCurrency') },
  PaymentOrderDetail: {
    as: 'pushed',
    ownsDisplay: true,
    // Optional fields such as `ownsDisplay` exist only in the types of entries that set them,
    // because `as const` keeps each entry's own shape. `load` is in every entry, which is why
    // `findScreen` can call it for any key without a check.
    load: () => import('@/scenes/buyCrypto/PaymentOrderDetail'),
  },

  // Decentralised applications
  'tronwebview.tronwebbrowser': {
    as: 'modal',
    ownsDisplay: true,
    // The dot is part of a single flat key, which is why the key needs quotes. This entry isn't
    // nested in `tronwebview`, which is a separate tab with its own module.
    load: () => import('@/scenes/browser/BrowserHostScreen'),
  },
  'tronwebview.pelorabrowsersafari': {
    as: 'modal',
    ownsDisplay: true,
    // The shared prefix has no effect on loading: names are compared whole, so this screen has its
    // own module and its own place in the cache of `findScreen`.
    load: () => import('@/scenes/browser/Safari'),
  },

  // News
  article: { as: 'stackModal', load: () => import('@/scenes/feed/Article') },

  // Settings
  addressbook: { as: 'pushed', hidesTabs: true, load: () => import('@/scenes/addressbook/AddressBookScreen') },
  'addressbook.addcontact': { as: 'modal', load: () => import('@/scenes/addressbook/ContactForm') },
  referral: { as: 'pushed', hidesTabs: true, load: () => import('@/scenes/settings/ReferralScreen') },
  about: { as: 'pushed', hidesTabs: true, load: () => import('@/scenes/settings/AboutScreen') },
  AppUpdateAvailable: {
    as: 'modal',
    ownsDisplay: true,
    isTransparent: true,
    // This is the only entry that sets `isTransparent`, so a change to how that field is handled
    // affects just this screen.
    load: () => import('@/scenes/settings/AppUpdateAvailable'),
  },
  backupWallet: { as: 'stackModal', load: () => import('@/scenes/settings/BackupWalletScreen') },
  seedsave: { as: 'stackModal', load: () => import('@/scenes/settings/SeedSaveScreen') },
} as const satisfies Record<string, ScreenEntry>;
