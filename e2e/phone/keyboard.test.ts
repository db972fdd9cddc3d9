/** Every form, on a small phone whose keyboard takes half of it: what is typed stays in sight. */
import { SYSTEMS, test } from './harness';

/** What is pressed, and what is typed into which field. */
type Step = string | [field: string, text: string];

const XRP_ADDRESS = 'rEb8TK3gBgk5auZkwc6sHnwrGVJH8DuaLh';
const ETH_ADDRESS = '0x1dF62f291b2E969fB0849d99D9Ce41e2F137006e';

const FORMS: Record<string, Step[]> = {
  'the receiver of XRP and their tag': [
    ...['XRP', 'balance-send-button', 'pin-pad-button-3', 'pin-pad-button-0', 'send-next-button'],
    ['send-to-text-input', XRP_ADDRESS],
    ['send-memo-input', '123'],
  ],
  "a fee of one's own, and the name of a new contact": [
    ...['ETH', 'balance-send-button', 'pin-pad-button-1', 'send-next-button'],
    ['send-to-text-input', ETH_ADDRESS],
    'fee-selector-4',
    ['custom-fee-gasPrice', '17'],
    ['custom-fee-gasLimit', '21000'],
    'contact-send-toggle',
    ['send-contact-name-input', 'Ana'],
  ],
  'what a payment is for': [
    ...['XRP', 'balance-request-button', 'pin-pad-button-5', 'request-next-button'],
    ['Description (Optional)', 'Nails'],
  ],
  'an imported key': [
    ...['home-add-account-icon', 'add-account-import-label', 'add-account-family-1'],
    ['import-account-name-input', 'Savings'],
    ['private-key-input', '4c0883a6'],
  ],
  'a watched address': [
    ...['home-add-account-icon', 'add-account-watch-mode-label', 'add-account-family-1'],
    ['watch-account-name-input', 'Aunt'],
    ['watch-address-input', ETH_ADDRESS],
  ],
  'a contact': [
    ...['menu-settings-button', 'settings-address-book-button', 'CONTACTS', 'Add contact'],
    ['contact-name-input', 'Bob'],
    ['contact-address-input', ETH_ADDRESS],
  ],
  'frozen TRX for somebody else': [
    ...['TRX', 'balance-freeze-button'],
    ['amount-freeze-input', '150'],
    'freeze-to-another-switch',
    ['search-address-input', 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2'],
  ],
  'the receiver of a swap, and their tag': [
    ...['menu-swap-button', 'swap-input-youpay-dropdown'],
    ['inputSearch', 'TRX'],
    ...['swap-token-list-item-TRX', 'swap-input-youget-dropdown'],
    ['inputSearch', 'XRP'],
    ...['swap-token-list-item-XRP', ...'1000'].map((one) => (one.length > 1 ? one : `pin-pad-button-${one}`)),
    'swap-convert-button',
    ['search-address-input', XRP_ADDRESS],
    ['swap-memo-input', '123'],
  ],
  'the receiver of what is bought': [
    ...['menu-settings-button', 'settings-buy-simplex-button', 'buyCrypto-token-0', 'pin-pad-button-1'],
    ...['pin-pad-button-0', 'pin-pad-button-0', 'swap-convert-button'],
    ['search-address-input', 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu'],
  ],
  'the tokens of the list': ['home-filter-button', ['inputSearch', 'USD']],
};

for (const [form, steps] of Object.entries(FORMS)) {
  test.for(SYSTEMS)(`the keyboard covers no field: ${form}, on %s`, async (os, { openWallet }) => {
    const phone = await openWallet(os);
    for (const step of steps) {
      if (typeof step === 'string') await phone.press(step);
      else await phone.type(...step);
    }
  });
}
