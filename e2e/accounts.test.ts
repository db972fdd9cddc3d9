/**
 * Tests for additional accounts and the address book. All tests share one restored wallet, so accounts that a test adds
 * are still there in the next one.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { Reply } from '../sandbox/types';
import { COIN } from '../wallet-sdk/coins';
import { openWallet as openSdk } from '../wallet-sdk/testWallet';
import { holdBeforeCamera } from './camera';
import { checkAccessibility, saveScreenshot } from './harness';
import { enter, openBrowser, site, siteAt } from './pages';
import { confirmWithPin, enterAmount, openBalance, PIN, press, pressBack, see, shown, WORDS } from './steps';
import { test } from './wallet';

/**
 * The remote address book is looked up by this TRON address, also when the test adds a contact for
 * Ethereum.
 */
const MAIN = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
/**
 * The address that the account created in the first test must get. It can be written down here
 * because the wallet is restored, so its next TRON account has the same address in each run.
 */
const SECOND = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
const MAIN_ETH = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';
/**
 * An address outside the wallet. Its mixed case is a checksum (EIP-55): changing the case of one
 * letter makes it invalid, while the same address in lower case carries no checksum and is
 * accepted.
 */
const OTHERS = '0x1dF62f291b2E969fB0849d99D9Ce41e2F137006e';
/**
 * The numbers that end the test IDs of the coin tiles: TRX leads to add-account-family-3. The form
 * for new accounts and the address book use the same IDs.
 */
const TILES = { ETH: 1, TRX: 3 };

const field = (page: Page, id: string) => shown(page, id).getByRole('textbox');
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).filter({ visible: true });

/**
 * Returns only when the PIN prompt has left the page, so that the next click can't land on the
 * prompt.
 */
async function typePin(page: Page) {
  await confirmWithPin(page);
  await page.getByText('Enter your PIN').waitFor({ state: 'detached' });
}

/**
 * Enters text through the wallet's own paste button. This overwrites the clipboard, so a test that
 * checks copied text must read it before it pastes.
 */
async function paste(page: Page, text: string) {
  await page.evaluate((copied) => navigator.clipboard.writeText(copied), text);
  await shown(page, 'paste-button').click();
}

/**
 * Must start on the home screen. The way becomes part of two test IDs: 'watch-mode' clicks
 * add-account-watch-mode-label and names the accessibility check add-account-watch-mode.
 */
async function openAddAccount(page: Page, way: string, coin: keyof typeof TILES) {
  await shown(page, 'home-add-account-icon').click();
  await checkAccessibility(page, 'add-account');
  await shown(page, `add-account-${way}-label`).click();
  await shown(page, `add-account-family-${TILES[coin]}`).click();
  await checkAccessibility(page, `add-account-${way}`);
}

/**
 * Needs a form that is filled in correctly, because the button is disabled otherwise. The new
 * account may appear only after this returns, so the tests wait for its name.
 */
async function add(page: Page) {
  await shown(page, 'add-account-button').click();
  await typePin(page);
}

async function openAddressBook(page: Page, coin: keyof typeof TILES) {
  await shown(page, 'menu-settings-button').click();
  await shown(page, 'settings-address-book-button').click();
  await shown(page, `add-account-family-${TILES[coin]}`).click();
  await checkAccessibility(page, 'address-book');
}

/**
 * A string in hasText matches any part of the text and ignores case, so a short name can match
 * several cards. Playwright refuses to click a locator with several matches, which is why some
 * callers add last().
 */
const card = (page: Page, name: string) =>
  page.locator('[data-testid^=select-account]').filter({ hasText: name, visible: true });

async function choose(page: Page, name: string, action: string) {
  await card(page, name).click();
  await button(page, action).click();
}

/**
 * Takes the first line of each card, which holds the name. allInnerTexts doesn't wait for cards,
 * so call this when the list is complete or poll it.
 */
async function accountNames(page: Page) {
  const cards = await page.locator('[data-testid^=select-account]').filter({ visible: true }).allInnerTexts();
  return cards.map((text) => text.split('\n')[0]);
}

test('a second account can be created, renamed, hidden and shown', async ({ page }) => {
  await openAddAccount(page, 'create', 'TRX');
  // Differs from the existing 'TRX Main Account' only in case, so this checks that names are
  // compared without regard to case.
  await field(page, 'add-account-name-input').fill('TRX main account');
  await see(page, 'Your account name must be unique. Please choose a different one.');
  expect(await shown(page, 'add-account-button').isDisabled()).toBe(true);
  await field(page, 'add-account-name-input').fill('Savings');
  await add(page);
  await see(page, 'Savings');
  await shown(page, 'balance-send-button').waitFor();

  await openAddressBook(page, 'TRX');
  await choose(page, 'Savings', 'Copy');
  // Polls because the wallet may write to the clipboard a moment after the click.
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe(SECOND);

  await choose(page, 'Savings', 'Edit');
  await field(page, 'contact-name-input').fill('Holidays');
  await shown(page, 'contact-submit-button').click();
  await card(page, 'Holidays').click();
  const showAccount = page.getByRole('switch', { name: 'SHOW ACCOUNT' });
  const showOnHome = page.getByRole('switch', { name: 'SHOW BALANCE ON PORTFOLIO' });
  // Hiding the account also takes it off the portfolio. Showing it again unlocks the second switch
  // but leaves it off, so the balance returns to the portfolio only after a separate click.
  await showAccount.click();
  expect(await showOnHome.isDisabled()).toBe(true);
  await showAccount.click();
  expect(await showOnHome.isChecked()).toBe(false);
  await showOnHome.click();
  expect(await showOnHome.isChecked()).toBe(true);
  await saveScreenshot(page, 'account-actions');
  await button(page, 'Close').click();
  await card(page, 'TRX Main Account').click();
  // Locators are evaluated anew at each use, so showAccount now searches the actions of the main
  // account, not those of Holidays.
  expect(await showAccount.count(), 'the main account has no switch that hides it').toBe(0);
  expect(await button(page, 'Delete').count()).toBe(0);
  // The first step back closes the account's actions, the second leaves the address book.
  await page.goBack();
  await page.goBack();
});

test('several accounts are restored at once', async ({ page }) => {
  await openAddAccount(page, 'restore', 'ETH');
  // Three more and one fewer: the number goes from 1 to 4 and back to 3, which gives the new
  // accounts 2, 3 and 4.
  for (const name of ['More accounts', 'More accounts', 'More accounts', 'Fewer accounts']) {
    await button(page, name).click();
  }
  await add(page);
  await see(page, 'Account 4');
  await openAddressBook(page, 'ETH');
  expect(await accountNames(page)).toEqual(['ETH Main Account', 'Account 2', 'Account 3', 'Account 4']);
  await pressBack(page);
});

test('a private key of another wallet is imported, and its account pays another account of the user', async ({
  page,
  sandbox,
}) => {
  const key = '4c0883a69102937d6231471b5dbb6204fe5129617082792ae468d01a3f362318';
  // The SDK derives the expected address from the key, so the test compares the form's result with
  // a separate calculation.
  const { address } = await openSdk().getAddressFromPK(COIN.ETH, key);
  await openAddAccount(page, 'import', 'ETH');
  // Without its first digit, the key has 63 hexadecimal digits instead of 64.
  await paste(page, key.slice(1));
  await see(page, 'Private key invalid or incomplete');
  // A space, a prefix in upper case and a line break around a complete key must not matter. The
  // paste must also replace the incomplete key from before.
  await paste(page, ` 0X${key}\n`);
  await expect.poll(() => field(page, 'import-address-input').inputValue()).toBe(address);
  await saveScreenshot(page, 'import-account');
  await add(page);
  // The number 5 depends on the previous test, which leaves the Ethereum accounts 2 to 4 in the
  // shared wallet.
  await see(page, 'Account 5');
  const before = sandbox.chains.balance('ETH', MAIN_ETH);
  await enterAmount(page, '0.5');
  await page.getByTestId('address-button').click();
  await card(page, 'ETH Main Account').last().click();
  await page.getByTestId('send-to-text-input').getByText('ETH Main Account').waitFor();
  await page.getByTestId('send-next-button').click();
  await page.getByTestId('send-next-button').click();
  await typePin(page);
  await see(page, 'SUCCESS');
  // 0.5 ETH is 5 · 10^17 wei. The sender bears the network fee, so the receiver's balance grows by
  // exactly this amount.
  expect(sandbox.chains.balance('ETH', MAIN_ETH) - before).toBe(500_000_000_000_000_000n);
  expect(sandbox.chains.history('ETH', address).records[0]?.to).toEqual([MAIN_ETH]);
  await page.goBack();
  expect(await shown(page, 'balance-transaction-list-item-0').innerText()).toContain('SENT');
});

test("a watched address shows its balance, can't sign, and can be deleted", async ({ page, sandbox }) => {
  await openAddAccount(page, 'watch-mode', 'ETH');
  // Turns the first d into D, so the address starts with 0x1DF6 and its checksum no longer fits.
  await field(page, 'watch-address-input').fill(OTHERS.replace('d', 'D'));
  await see(page, 'Public key invalid or incomplete');
  // The code must be in front of the camera before the scanner opens. The wallet has to remove the
  // prefix 'ethereum:' and keep the bare address.
  holdBeforeCamera(`ethereum:${OTHERS.toLowerCase()}`);
  await shown(page, 'qr-code-button').click();
  await expect.poll(() => field(page, 'watch-address-input').inputValue()).toBe(OTHERS.toLowerCase());
  await field(page, 'watch-account-name-input').fill('Aunt Mary');
  await add(page);
  await see(page, 'Aunt Mary');
  await expect.poll(() => shown(page, 'balance-send-button').count()).toBe(0);

  // Web pages don't get the watched account, because it can't sign. They get the main account instead.
  await openBrowser(page);
  await enter(page, siteAt(sandbox, 'orchard'));
  await site(page).getByText(`Hello ${MAIN_ETH}`).waitFor();
  // The same button leads from the web page to the browser's start page and from there to the
  // wallet.
  for (const _ of ['start page', 'wallet']) await page.getByTestId('browser-footer-go-home-btn').click();

  await openAddressBook(page, 'ETH');
  await choose(page, 'Aunt Mary', 'Delete');
  await typePin(page);
  await expect.poll(() => accountNames(page)).not.toContain('Aunt Mary');
  await pressBack(page);
});

test('a contact is added, renamed, chosen as receiver and deleted, and the remote address book is updated', async ({
  page,
  sandbox,
  errors,
}) => {
  // A second client with the same words and PIN. It reads what the server has stored,
  // independently of what the wallet's page shows.
  const sdk = openSdk({ url: sandbox.url });
  await sdk.generateKeyStore(PIN, WORDS);
  async function remoteNames() {
    const { configs } = JSON.parse((await sdk.loadConfigs(MAIN)).message);
    // The server holds a list of encrypted texts, one for each contact. Before anything is saved,
    // configs or contacts can be missing, which counts as an empty list.
    const contacts: string[] = configs?.contacts ?? [];
    return Promise.all(contacts.map(async (text) => JSON.parse((await sdk.decryptInfo(PIN, text)).message).name));
  }

  await openAddressBook(page, 'ETH');
  await page.getByRole('tab', { name: 'CONTACTS' }).click();
  await press(page, 'Add contact');
  await field(page, 'contact-name-input').fill('Bob');
  await checkAccessibility(page, 'contact');
  await paste(page, OTHERS.toLowerCase());
  await shown(page, 'contact-submit-button').click();
  // Saving a contact asks for the PIN, also after a mere change of name. Renaming one of the
  // user's own accounts, as in the first test, doesn't.
  await typePin(page);
  await card(page, 'Bob').waitFor();
  await expect.poll(remoteNames).toEqual(['Bob']);

  await choose(page, 'Bob', 'Edit');
  await field(page, 'contact-name-input').fill('bob smith');
  await shown(page, 'contact-submit-button').click();
  await typePin(page);
  await card(page, 'bob smith').waitFor();
  await expect.poll(remoteNames).toEqual(['bob smith']);
  await pressBack(page);

  await shown(page, 'menu-home-button').click();
  await openBalance(page, 'ETH');
  await enterAmount(page, '0.1');
  await page.getByTestId('address-button').click();
  await page.getByRole('tab', { name: 'CONTACTS' }).filter({ visible: true }).last().click();
  await card(page, 'bob smith').last().click();
  await page.getByTestId('send-to-text-input').getByText('bob smith').waitFor();
  // While the dialog is still closing, a step back could apply to it instead of the sending steps.
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  for (const _ of ['recipient', 'amount']) await pressBack(page);

  await openAddressBook(page, 'ETH');
  await page.getByRole('tab', { name: 'CONTACTS' }).filter({ visible: true }).click();
  // From here until release, the server answers attempts to save the address book with status 503.
  // The contact must still vanish from the wallet at once.
  sandbox.steer('/services/saveConfigs', new Reply(503));
  await choose(page, 'bob smith', 'Delete');
  await typePin(page);
  await see(page, 'Nobody here yet');
  // splice(0) empties the list while it counts, so the one expected error is also taken out of it.
  await expect.poll(() => errors.splice(0).length).toBe(1);
  sandbox.release();
  // The failed request must have left the server's copy as it was. The sync button then has to
  // carry the deletion to the server, not bring the contact back.
  expect(await remoteNames()).toEqual(['bob smith']);
  await shown(page, 'address-book-sync-button').click();
  await typePin(page);
  await expect.poll(remoteNames).toEqual([]);
});
