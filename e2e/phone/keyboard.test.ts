/**
 * Tests every form on a small phone whose keyboard takes almost half of the screen. The field that the user types into
 * must stay visible, and so must the main button.
 */

import { SYSTEMS, test } from './harness';
import type { Phone } from './phone';
import { acceptPolicy, choosePin, type Step, typePin, verifyWords, walk } from './steps';

/**
 * Walks through the wallet's forms on each system and leaves the keyboard open at the end, where a
 * covered view would show. Nothing is asserted directly: `type` fails if the keyboard still covers
 * the field when the wait ends, and `reach` fails in the same way for a button. This helper wraps
 * `reach` as a step, so that a form can end with a check of its main button. It belongs right
 * after a typed text, because the field then still has the focus and the keyboard is up.
 */
const inReach = (button: string) => (phone: Phone) => phone.reach(button);

const XRP_ADDRESS = 'rEb8TK3gBgk5auZkwc6sHnwrGVJH8DuaLh';
const ETH_ADDRESS = '0x1dF62f291b2E969fB0849d99D9Ce41e2F137006e';
/**
 * Opening this link leads straight to a payment form. It asks for BTC, which is why the form has a
 * fee field per byte, while the ETH transfer has a gas price and a gas limit.
 */
const BILL =
  'pelora://qrcode?address=1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2&amount=20&data=Nails&tokenId=2&tokenName=BTC&currency=USD';

/**
 * Maps the name of a form, which becomes part of the test's title, to the steps that lead there. A
 * string names a view to press, a pair names a field and the text to type, and a function gets the
 * phone. In the swap form, the spread of '1000' gives '1', '0', '0', '0', and each single
 * character becomes a pad button such as `pin-pad-button-1`, while the longer token id stays as it
 * is.
 */
const FORMS: Record<string, Step[]> = {
  'the recipient and destination tag of an XRP transfer': [
    'XRP',
    'balance-send-button',
    'pin-pad-button-3',
    'pin-pad-button-0',
    'send-next-button',
    ['send-to-text-input', XRP_ADDRESS],
    ['send-memo-input', '123'],
    inReach('send-next-button'),
  ],
  'the custom fee of a transfer, and the name of a new contact': [
    'ETH',
    'balance-send-button',
    'pin-pad-button-1',
    'send-next-button',
    ['send-to-text-input', ETH_ADDRESS],
    'fee-selector-4',
    ['custom-fee-gasPrice', '17'],
    ['custom-fee-gasLimit', '21000'],
    'contact-send-toggle',
    ['send-contact-name-input', 'Ana'],
    inReach('send-next-button'),
  ],
  'the description of a payment request': [
    'XRP',
    'balance-request-button',
    'pin-pad-button-5',
    'request-next-button',
    ['Description (Optional)', 'Nails'],
    inReach('request-next-button'),
  ],
  'the private key of an imported account': [
    'home-add-account-icon',
    'add-account-import-label',
    'add-account-family-1',
    ['import-account-name-input', 'Savings'],
    ['private-key-input', '4c0883a6'],
    inReach('add-account-button'),
  ],
  'the address of a watched account': [
    'home-add-account-icon',
    'add-account-watch-mode-label',
    'add-account-family-1',
    ['watch-account-name-input', 'Aunt'],
    ['watch-address-input', ETH_ADDRESS],
    inReach('add-account-button'),
  ],
  'the name and address of a contact': [
    'menu-settings-button',
    'settings-address-book-button',
    'CONTACTS',
    'Add contact',
    ['contact-name-input', 'Bob'],
    ['contact-address-input', ETH_ADDRESS],
    inReach('contact-submit-button'),
  ],
  'the recipient of frozen TRX': [
    'TRX',
    'balance-freeze-button',
    ['amount-freeze-input', '150'],
    'freeze-to-another-switch',
    ['search-address-input', 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2'],
    inReach('freeze-next-button'),
  ],
  'the recipient and destination tag of a swap': [
    'menu-swap-button',
    'swap-input-youpay-dropdown',
    ['inputSearch', 'TRX'],
    'swap-token-list-item-TRX',
    'swap-input-youget-dropdown',
    ['inputSearch', 'XRP'],
    ...['swap-token-list-item-XRP', ...'1000'].map((one) => (one.length > 1 ? one : `pin-pad-button-${one}`)),
    'swap-convert-button',
    ['search-address-input', XRP_ADDRESS],
    ['swap-memo-input', '123'],
    inReach('swap-convert-button'),
  ],
  'the recipient of a purchase': [
    'menu-settings-button',
    'settings-buy-simplex-button',
    'buyCrypto-token-0',
    'pin-pad-button-1',
    'pin-pad-button-0',
    'pin-pad-button-0',
    'swap-convert-button',
    ['search-address-input', 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu'],
    inReach('swap-convert-button'),
  ],
  'the search in the token list': ['home-filter-button', ['inputSearch', 'USD']],
  'the search on the home screen': [['Search coin or token', 'ETH']],
  'the search in the list of accounts': ['TRX', 'balance-family-select', ['Search coin or token', 'TRX']],
  'the search for a contact as the recipient': [
    'TRX',
    'balance-send-button',
    'pin-pad-button-1',
    'send-next-button',
    ['send-to-text-input', '@an'],
    ['accounts-search-input', 'ana'],
  ],
  'the name of a new account': [
    'home-add-account-icon',
    'add-account-create-label',
    'add-account-family-1',
    ['add-account-name-input', 'Savings'],
    inReach('add-account-button'),
  ],
  'the custom fee of a requested payment': [
    (phone) => phone.openLink(BILL),
    'payment-button',
    'select-account-0',
    'fee-selector-4',
    ['custom-fee-satsPerByte', '23'],
    inReach('payment-button'),
  ],
  'the address bar of the browser': [
    'menu-browser-button',
    'browser-header-url-input',
    ['browser-header-url-input-IsEditing', 'tidepool'],
  ],
  'the search for representatives': [
    'TRX',
    'balance-votes-button',
    'navigation-header-search-button',
    ['Search', 'tron'],
  ],
  'the comment in a review': [
    'TRX',
    'balance-send-button',
    'pin-pad-button-1',
    'send-next-button',
    ['send-to-text-input', 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2'],
    'send-next-button',
    'send-next-button',
    async (phone) => {
      // The comment form appears only after a payment, so this step completes a real transfer in
      // the sandbox.
      await phone.see('Enter your PIN');
      await typePin(phone);
      await phone.see('SUCCESS');
      // `back` acts at once on whatever is open, unlike `press`, which waits for its view. Without
      // the wait for SUCCESS, the key could hit the screen before it.
      phone.back();
    },
    'menu-home-button',
    '5/5',
    'Next',
    ['Tell us more', 'Lovely'],
    inReach('Send'),
  ],
};

// Each form gets its own phone with a copy of the restored wallet, so contacts or texts entered
// for one form don't show up in the next.
for (const [form, steps] of Object.entries(FORMS)) {
  test.for(SYSTEMS)(`the keyboard covers no field: ${form}, on %s`, async (os, { openWallet }) => {
    const phone = await openWallet(os);
    await walk(phone, steps);
  });
}

// Stands apart from the table because this field is part of creating a wallet, so the test needs a
// phone on which no wallet was restored.
test.for(SYSTEMS)('the keyboard covers no field: the referral code of a friend, on %s', async (os, { openPhone }) => {
  const phone = openPhone(os);
  await acceptPolicy(phone);
  await phone.press('Create wallet');
  await choosePin(phone);
  await verifyWords(phone);
  await phone.press('security-switch');
  await phone.press('Continue');
  await phone.press('I understand');
  await phone.type('text-input', 'nobody');
  // The code is never submitted. The test ends once the button is free of the keyboard.
  await phone.reach('Confirm');
});
