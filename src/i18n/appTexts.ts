/**
 * The app's own texts, which the CMS doesn't have. Before you add one, look for a text with the same meaning in
 * `english.ts` and use that.
 */
export const appTexts = {
  /** Screen readers read these texts for buttons that show only an icon. */
  buttons: {
    search: 'Search',
    refresh: 'Refresh',
    paste: 'Paste',
    scan: 'Scan a QR code',
    skip: 'Skip',
    forward: 'Forward',
    home: 'Home',
    more: 'More',
    addFavorite: 'Add to favorites',
    removeFavorite: 'Remove from favorites',
    editUrl: 'Edit the URL',
  },
  pasteAddress: 'Copied address',
  camera: { allow: 'Open settings' },
  screen: {
    failed: 'Something went wrong on this screen.',
    notLoaded: 'This part of your wallet could not be loaded. Please check your connection.',
  },
  pin: {
    /** Screen readers read this text while the user enters the PIN. It isn't shown. */
    typed: '{{count}} of {{all}} digits',
    wrong: 'Wrong PIN. Try again.',
    forgotten:
      'Wrong PIN. If you forgot it, you can restore your wallet with your 12 words: delete the app and install it again. Without the words you would lose everything. Imported accounts need their own keys.',
    forgottenInBrowser:
      'Wrong PIN. If you forgot it, you can restore your wallet with your 12 words: delete this site’s data in your browser. Without the words you would lose everything. Imported accounts need their own keys.',
    biometryChanged:
      'The fingerprints or faces on this device have changed. Enter your PIN. You can turn biometrics on again in the settings.',
  },
  tabs: { feed: 'News', browser: 'Browser', home: 'Wallet', swap: 'Swap', settings: 'Settings' },
  home: {
    hideAmounts: 'Hide amounts',
    showAmounts: 'Show amounts',
    notUpdated: 'Balances could not be updated. Try again',
  },
  error: {
    clipboardCopied: 'Could not copy. Please try again.',
    notShared: 'Could not share. Please try again.',
    notUpdated: 'Could not update. Please check your connection.',
    noRoom: 'Your wallet could not be saved on this device. Free up some space, then try again.',
  },
  addAccount: {
    /** Screen readers read these texts for the buttons that change the number of accounts. */
    fewer: 'Fewer accounts',
    more: 'More accounts',
    failed: 'The account could not be added. Please try again.',
    someFailed: 'Some accounts could not be added. Please try again for the missing ones.',
  },
  freeze: {
    notOnChain: 'This address isn’t active yet. Send it some TRX, then you can freeze TRX for it.',
    unfreezeTo: 'Unfreeze to: #{{address}}',
    closed: 'This TRON network no longer supports this kind of freezing. Nothing was frozen.',
  },
  send: {
    missingTrx: 'You need {{amount}} more TRX for this transfer. Without them it would fail, and still cost TRX.',
    refusedByContract: 'This token doesn’t allow the transfer.',
    unsureAmount: 'This token’s decimals are uncertain. Go back and check the amount.',
    tooSmall: 'The smallest amount on this network is {{amount}}.',
    otherTag: 'This address already contains the tag {{tag}}. Enter the same tag, or none.',
    untouched: 'Nothing was sent. You can try again.',
    noRoom: 'Nothing was sent, because this device is full. Free up some space, then try again.',
    stillWaiting: 'Your transfer is still pending.',
    unconfirmed: {
      title: 'NOT CONFIRMED YET',
      message:
        'The network has not answered, but your transaction may still go through. Please don’t send it again. Your history shows when it is confirmed.',
    },
  },
  contract: {
    notSigned: 'Error to sign the transaction.',
    autoSign: 'Enable auto sign for next transactions',
    fast: 'Fast',
    unlimited: 'unlimited',
  },
  swap: {
    forHolders: 'For holders of CVLT',
    unknownDecimals: 'The wallet doesn’t know this token’s decimals.',
    error: {
      pairOff: "{{base}} can't be swapped to {{quote}} at the moment.",
      rateMoved: 'The rate has changed. Check the new amount, then confirm again.',
      noAnswer:
        'The exchange has not answered, but your swap may still go through. You can safely press “Retry”: you won’t pay twice.',
      unconfirmed:
        'The network has not answered, but your swap may still go through. Your history shows when it is confirmed.',
    },
    open: {
      title: 'Swap again?',
      message: 'A swap of {{amount}} {{base}} to {{quote}} may still go through. Check your history first.',
      history: 'See history',
      goOn: 'Swap again',
    },
  },
  staking: {
    partlyWithdrawn: '{{missing}} {{token}} could not be withdrawn. Please try again.',
    frozenWithoutVote: "Your TRX are frozen, but the vote was not sent. Don't stake again: vote with them instead.",
    voteUnanswered:
      "Your TRX are frozen, but the vote is not confirmed yet. Don't stake again: that would freeze more TRX.",
    withoutVote: 'These TRX are frozen, but not used for voting yet. Voting does not freeze more TRX.',
    voteOnly: 'These TRX are already frozen. This step only votes with them.',
  },
  submitTransaction: {
    exchange: {
      send: 'Pay {{sendtoken}}',
      receive: 'Receive {{receivetoken}}',
      error: 'Your tokens have not arrived yet. They may still come, so check your history before you pay again.',
    },
  },
  restoreWallet: { unknownWord: '“{{word}}” can’t be one of the 12 words.' },
  recipient: { unknown: 'Unknown' },
  settings: {
    erasing: 'Erasing your wallet…',
    currency: { later: 'Amounts are shown in your new currency once they can be updated.' },
    backupWallet: { error: 'The secret of this account could not be read.' },
  },
  transactionDetail: { asset: 'Asset' },
  transactionDetails: { error: { notFound: 'This transaction is no longer in the list.' } },
  feed: { smallerText: 'Smaller text', largerText: 'Larger text' },
  review: { notSent: 'Your review could not be sent. Please try again.' },
  keyStore: {
    busyTitle: "Your wallet can't be opened right now",
    busy: 'This device could not read your keys, so your PIN was not checked. Please try again. If that doesn’t help, free up some space and restart the device.',
    lostTitle: "Your wallet can't be opened any more",
    lost: 'The key that protects it is no longer on this device. This can happen when you move to a new phone. Your coins are safe: restore your wallet with your 12 words. Imported accounts need their own private keys.',
  },
  tokensList: {
    title: 'Tokens',
    placeHolder: 'Search coin or token',
    lowBalance: 'Hide low balances',
    visible: 'Show all',
    tokenFilter: 'Sort by',
    noRecords: 'Nothing found',
  },
  selectToken: { title: 'Select token', search: { placeholder: 'Search coin or token' } },
  tokenDetail: {
    send: 'Send',
    receive: 'Receive',
    ratings: 'Ratings',
    chat: 'Chat',
    error: 'The price could not be loaded.',
    candles: 'Show candlesticks',
    line: 'Show a line chart',
  },
  updateAvailable: {
    title: 'Update available',
    message: 'A new version of Pelora is ready. Update to keep your wallet safe and fast.',
    notNow: 'Not now',
    goToAppStore: 'Update',
  },
} as const;
