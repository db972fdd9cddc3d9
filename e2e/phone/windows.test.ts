/**
 * Tests that open every screen, modal window, share sheet and web page from another one. An iPhone never shows a window
 * that the app opens while another one is still appearing or disappearing.
 */
import { expect } from 'vitest';
import { Reply } from '../../sandbox/types';
import { screens } from '../../src/app/screens';
import type { System } from './device';
import { SYSTEMS, test } from './harness';
import type { Phone } from './phone';
import { type Step, typePin, walk } from './steps';

const XRP = 'rEb8TK3gBgk5auZkwc6sHnwrGVJH8DuaLh';
const BTC = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';
const TRON = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
const ETH = '0x1dF62f291b2E969fB0849d99D9Ce41e2F137006e';
/**
 * The link asks for 5 TRX to the same address as `TRON`. Its route opens it while the wallet still
 * shows a payment request of its own, so the screen for paying must appear above the one for
 * requesting.
 */
const BILL =
  'pelora://qrcode?address=TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2&amount=5&data=Nails&tokenId=1&tokenName=TRX&currency=USD';

/**
 * Splits at spaces, so `press('a b')` gives two steps. A text that contains a space itself, such
 * as `All tokens`, must be written as a step of its own.
 */
const press = (names: string): Step[] => names.split(' ');
/**
 * Gives one step for each key, so `.01` becomes the keys `dot`, `0` and `1`.
 */
const keys = (digits: string): Step[] => [...digits].map((digit) => `pin-pad-button-${digit === '.' ? 'dot' : digit}`);
/**
 * This helper and the next two return a function and do nothing yet. `walk` runs it with the phone
 * when its turn comes, so the routes can be written down before any phone exists.
 */
const see = (what: string | RegExp) => (phone: Phone) => phone.see(what);
const scan = (code: string) => (phone: Phone) => phone.scan(code);
/**
 * Opens a screen by the name of its opener, with the given arguments. Routes need this for screens
 * to which no button leads.
 */
const call =
  (opener: string, ...given: unknown[]) =>
  (phone: Phone) =>
    phone.call(opener, ...given);
/** Closes a share sheet or a web page. Only an iPhone shows these above the wallet. */
const leaveSheet = ({ device, leaveSheet: leave }: Phone) => device.os === 'ios' && leave();
/**
 * The PIN is typed only after the wallet has asked for it. Earlier presses would go to the screen
 * before.
 */
const sign: Step[] = [see('Enter your PIN'), (phone) => typePin(phone)];
const back = 'navigation-header-back-button';
const close = 'navigation-header-close-button';

/**
 * The convert button is there twice on purpose: it first confirms the amount of 100, and then the
 * address. A route and a test of its own both begin with these steps.
 */
const toCheckout: readonly Step[] = [
  ...press('menu-settings-button settings-buy-simplex-button buyCrypto-token-0'),
  ...keys('100'),
  'swap-convert-button',
  ['search-address-input', BTC],
  'swap-convert-button',
];

/**
 * Each route becomes one test per system and begins with a newly opened wallet on its home screen,
 * so no route may rely on another one. Within a route the order matters, because each step needs
 * the screen that the steps before it have left. A new screen must be added to a route or to
 * `ELSEWHERE`, or the test of all screens fails.
 */
const ROUTES: Record<string, readonly Step[]> = {
  'from the notice about a card purchase to the checkout': [
    ...toCheckout,
    async (phone) => {
      // Android shows the checkout as a page within the wallet, and the back button closes it. It
      // must be loaded first, or going back would leave another screen. An iPhone first shows the
      // notice, and then opens the page in a sheet above the wallet.
      if (phone.device.os === 'android') {
        await expect.poll(() => phone.webPage()).toBeTruthy();
        return phone.back();
      }
      await phone.press('Ok, I understand');
      await phone.leaveSheet();
    },
    see('home-title'),
    ...press('menu-settings-button settings-buy-simplex-button'),
    'Orders',
    'buyCrypto-payment-history-0',
    see('buyCrypto-order-price-text'),
  ],
  "from a web page's menu to the share sheet, the history and the favorites": [
    'menu-browser-button',
    'Exchanges',
    'Tidepool',
    'browser-header-more-icon',
    'browser-header-share-icon',
    leaveSheet,
    ...press('browser-header-more-icon browser-header-history-btn browser-list-modal-back-btn'),
    ...press('browser-header-more-icon browser-header-bookmark-btn'),
    see('Favorites'),
  ],
  'receiving, scanning, sending, and adding a contact': [
    ...press('TRX balance-family-select select-account-0 balance-receive-button receive-share-button'),
    leaveSheet,
    back,
    'balance-scan-button',
    scan(TRON),
    ...keys('1'),
    'send-next-button',
    'send-next-button',
    see('Transaction'),
    'send-next-button',
    ...sign,
    see('SUCCESS'),
    ...press('balance-transaction-list-item-0 transaction-detail-to'),
    'Add to contacts',
    see('contact-name-input'),
  ],
  'requesting a payment, and paying a request': [
    ...press('TRX balance-request-button'),
    ...keys('5'),
    'request-next-button',
    'request-next-button',
    see('request-amount'),
    (phone: Phone) => phone.openLink(BILL),
    ...press('payment-button select-account-0'),
    'payment-button',
    see('Enter your PIN'),
  ],
  'freezing TRX, and voting': [
    ...press('TRX balance-freeze-button'),
    ['amount-freeze-input', '150'],
    ...press('freeze-next-button submit-operation-button'),
    ...sign,
    see('SUCCESS'),
    ...press('balance-freeze-button unfreeze-next-button'),
    see('unfreeze-button'),
    back,
    back,
    ...press('balance-votes-button vote-corvane-button vote-button-5 set-vote-button confirm-vote-button'),
    see('submit-operation-button'),
  ],
  'the list of all tokens': [...press('BTC balance-family-select'), 'All tokens', back, back],
  staking: [
    // Waits until all banners are loaded. At first only the staking banner is shown, and it is replaced when the others
    // arrive.
    see('Buy crypto by card'),
    'Stake your coins and earn every day',
    ...press('home-tokenItem-1-1 staking-stake-button'),
    ...keys('50'),
    ...press('staking-next-button staking-confirm-button'),
    ...sign,
    see('SUCCESS'),
  ],
  'a swap whose fee is paid from another account': [
    ...press('menu-swap-button swap-input-youpay-dropdown'),
    ['inputSearch', 'BTC'],
    ...press('swap-token-list-item-BTC swap-input-youget-dropdown'),
    ['inputSearch', 'TRX'],
    'swap-token-list-item-TRX',
    ...keys('.01'),
    ...press('swap-convert-button address-button select-account-0 swap-pay-with-zel select-account-0'),
    'swap-convert-button',
    ...sign,
    see(/^Your order was placed!/),
  ],
  'the news, a watched account, the settings and the backup': [
    'home-chart-account-icon',
    back,
    'home-filter-button',
    back,
    'menu-feed-button',
    'news-0',
    back,
    ...press('menu-home-button home-add-account-icon add-account-watch-mode-label add-account-family-1 qr-code-button'),
    scan(ETH),
    see('add-account-button'),
    back,
    back,
    ...press('menu-settings-button settings-about-button navigation-header-back-button settings-referral-button'),
    see('Your invite code'),
    back,
    'settings-address-book-button',
    'select-account-0',
    'Copy',
    back,
    'settings-backup-wallet-button',
    ...sign,
    ...press('security-switch security-ok-button'),
    'I understand',
    'select-account-0',
    see('backup-copy-button'),
  ],
  'screens that no other screen opens yet': [
    call('tokenListModal'),
    'tokenFilter-filter-btn',
    'Cancel',
    back,
    call('openPortfolioTokenList'),
    'tokenFilter-filter-btn',
    'Cancel',
    back,
    call('openSelectTokenModal', { family: 1, address: TRON, selectToken() {} }),
    back,
    call('openParticipateStackModal', { assetId: '1' }),
    'token-detail-receive',
    see('receive-copy-button'),
    back,
    back,
    call('openSelectCryptoModal', { onSelectCryptoCurrency() {} }),
    back,
    call('openSubmitTransactionModal', { tx: '00' }),
    (phone) => expect.poll(() => phone.notes.splice(0)).toEqual([expect.stringContaining('Unknown kind of field')]),
    close,
    'home-sort-button',
    call('appUpdateAvailable', { latestVersion: '5.0.0' }),
    'Cancel',
    'update-not-now',
    'home-sort-button',
  ],
};

test.for(SYSTEMS)('an open window closes for the lock and opens again afterwards on %s', async (os, { openWallet }) => {
  const phone = await openWallet(os);
  await phone.press('home-sort-button');
  await phone.see('Cancel');
  await phone.goAway(60);
  // `Cancel` can only be pressed if the window has opened again after the PIN. The last press
  // shows that closing it leaves a home screen that can be used.
  await walk(phone, [...sign, 'Cancel', 'home-sort-button']);
});

test.for(SYSTEMS)('a window that is just opening is closed with its screen on %s', async (os, { openWallet }) => {
  const phone = await openWallet(os);
  await walk(phone, [...press('TRX balance-send-button'), ...keys('1'), ...press('send-next-button qrcode-button')]);
  // The scanner is dismissed as soon as its title can be seen. The send button is on the screen
  // below, so it can be pressed only if the scanner and the steps for sending are all gone.
  await walk(phone, [see('Scan'), call('dismissAllModals'), 'balance-send-button']);
});

test('the checkout page opens once the wallet is unlocked, and is still open after the wallet was locked again', async ({
  openWallet,
}) => {
  const phone = await openWallet('ios');
  await walk(phone, [...toCheckout, 'Ok, I understand']);
  // The wallet is locked right after the notice was confirmed. The page must then wait for the PIN
  // and not get lost.
  await phone.goAway(60);
  await walk(phone, sign);
  // The length must be exactly 1, so a page that is opened both before and after unlocking would
  // fail the test.
  await expect.poll(() => phone.device.passedToApps).toHaveLength(1);
  await phone.goAway(60);
  await walk(phone, [...sign, leaveSheet, see('home-title')]);
});

/**
 * The tests of the routes fill these lists, and the test of all screens reads them. It therefore
 * has to run after them in the same run, and fails if it is started alone.
 */
const shown: Record<System, string[]> = { android: [], ios: [] };

for (const [route, steps] of Object.entries(ROUTES)) {
  test.for(SYSTEMS)(`all screens and windows open: ${route}, on %s`, async (os, { openWallet }) => {
    const phone = await openWallet(os);
    await walk(phone, steps);
    // The phone comes to rest before its screens are read, so that a screen opened by the last
    // step is counted too. A route that fails adds nothing, and its screens are then also reported
    // as not opened.
    await phone.rest();
    shown[os].push(...phone.device.screens);
  });
}

/**
 * Screens that the tests in this file don't open. Tests in the browser cover the first start, stakes that take days,
 * and ratings. The last two entries aren't native screens.
 */
const ELSEWHERE = [
  'loading',
  'pin',
  'privacypolicy',
  'firsttime',
  'createseed',
  'VerifySeed',
  'seedrestore',
  'addReferralCode',
  'addBiometry',
  'StakingSubmitClaim',
  'StakingSubmitUnfreeze',
  'StakingSubmitWithdraw',
  'SecurityModal',
  'RateToken',
  'AppUpdateAvailable',
  'tronwebview.pelorabrowsersafari',
];

test.for(SYSTEMS)('the tests above have opened all screens of %s', (os) => {
  // The name must follow a dot in the ID, so a name that is only the end of a longer one doesn't
  // count. More text may follow it.
  const isShown = (name: string) => shown[os].some((id) => id.includes(`.${name}`));
  const left = Object.entries(screens).filter(([name, { as }]) => as !== 'tab' && !isShown(name));
  // The names themselves are compared with an empty list, not their number, so a failure says
  // which screens are left.
  expect(left.map(([name]) => name).filter((name) => !ELSEWHERE.includes(name))).toEqual([]);
});

test.for(SYSTEMS)('a warning about a scanned recipient appears on %s', async (os, { openWallet, sandbox }) => {
  const phone = await openWallet(os);
  await walk(phone, [...press('XRP balance-send-button'), ...keys('1'), 'send-next-button']);
  const isUnknown = { result: { status: 'error', error: 'actNotFound' } };
  // The node is steered only now, so the balance and the steps before the scan still get its usual
  // answers. On the XRP Ledger, `actNotFound` means that the account doesn't exist. The error is
  // part of the body, and the status is 200 all the same.
  sandbox.steer('/node/xrp', new Reply(200, isUnknown));
  await walk(phone, ['qrcode-button', scan(XRP), see(/^Uninitialized Account/), 'Close']);
});
