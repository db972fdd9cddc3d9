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
    editAddress: 'Edit the address',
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
    wrong: 'That was another PIN. Try again.',
    forgotten:
      'That was another PIN. If you forgot yours, only your 12 words help: delete the app, install it again and restore your wallet. Without the words all would be lost, and imported accounts need their own keys.',
    forgottenInBrowser:
      'That was another PIN. If you forgot yours, only your 12 words help: delete this site’s data in your browser and restore your wallet. Without the words all would be lost, and imported accounts need their own keys.',
    biometryChanged:
      'The fingers or faces that this device knows have changed. Enter your PIN. You can turn this on again in the settings.',
  },
  tabs: { feed: 'News', browser: 'Browser', home: 'Wallet', swap: 'Swap', settings: 'Settings' },
  home: {
    hideAmounts: 'Hide amounts',
    showAmounts: 'Show amounts',
    notUpdated: 'Balances could not be updated. Try again',
  },
  error: {
    clipboardCopied: 'Could not copy. Please try again.',
    notUpdated: 'Could not update. Please check your connection.',
    noRoom: 'This device could not store your wallet. Make room on it, then try again.',
  },
  addAccount: {
    /** Screen readers read these texts for the buttons that change the number of accounts. */
    fewer: 'Fewer accounts',
    more: 'More accounts',
    failed: 'The account could not be added. Please try again.',
    someFailed: 'Some of the accounts could not be added. Please try again for the rest.',
  },
  freeze: {
    notOnChain: 'Nothing was ever sent to this address: TRX can be frozen for it once somebody has sent it some.',
    unfreezeTo: 'Unfreeze to: #{{address}}',
    closed: 'This TRON network no longer takes the kind of freezing that the wallet knows. Your TRX stay as they are.',
  },
  send: {
    missingTrx:
      'You need {{amount}} TRX more for this transfer. With less it would fail, and cost you the TRX you have.',
    refusedByContract: 'This token refuses the transfer.',
    unsureAmount: 'It isn’t certain how much of this token would leave. Go back and check the amount.',
    tooSmall: 'This network takes no less than {{amount}}.',
    otherTag: 'This address comes with the tag {{tag}}. Use that one, or none.',
    untouched: 'Nothing has left your account. You can try again.',
    noRoom: 'Nothing was sent: this device has no room to note the payment. Make room, then try again.',
    stillWaiting: 'Your transfer is still waiting.',
    unconfirmed: {
      title: 'NOT CONFIRMED YET',
      message:
        'The network has not answered. This may be on its way: your history tells when it is confirmed. Please don’t send it again.',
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
      rateMoved: 'The rate has changed. Look at the new amount, then confirm again.',
      noAnswer:
        'The exchange did not answer, but your swap may be on its way. “Retry” asks about this same payment: you can’t pay twice.',
      unconfirmed:
        'The network has not answered, but your swap may be on its way. Your history tells when it is confirmed.',
    },
    open: {
      title: 'Swap again?',
      message: 'A swap of {{amount}} {{base}} to {{quote}} may be on its way. Look at your history first.',
      history: 'See history',
      goOn: 'Swap again',
    },
  },
  staking: {
    partlyWithdrawn: '{{missing}} {{token}} could not be withdrawn. Please try again for the rest.',
    frozenWithoutVote: "Your TRX are frozen, but their vote did not go out. Don't stake again: vote with them instead.",
    voteUnanswered: "Your TRX are frozen, and their vote may be on its way. Don't stake again: it would freeze more.",
    withoutVote: 'These TRX are frozen without a vote. To vote with them freezes nothing more.',
    voteOnly: 'These TRX are frozen already. They only get their vote.',
  },
  submitTransaction: {
    exchange: {
      send: 'Pay {{sendtoken}}',
      receive: 'Receive {{receivetoken}}',
      error: 'Your tokens have not arrived. They may still be on their way: look at your history before you pay again.',
    },
  },
  restoreWallet: { unknownWord: '“{{word}}” is not one of the words a wallet uses.' },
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
    busy: 'This device did not hand over the keys, so your PIN was not even tried. Please try again. If it stays like this, make some room on the device and start it anew.',
    lostTitle: "Your wallet can't be opened any more",
    lost: 'The key that protects it is no longer on this device. That happens after a move to a new phone. Your coins are safe: the twelve words that you wrote down bring the wallet back.',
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
    candles: 'Show candles',
    line: 'Show a line',
  },
  updateAvailable: {
    title: 'Update available',
    message: 'A new version of Pelora is ready. Update to keep your wallet safe and fast.',
    notNow: 'Not now',
    goToAppStore: 'Update',
  },
} as const;
