/** Tests for a transaction's details, a coin's price chart and rating, and the choice of tokens on the home screen. */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { saveScreenshot } from './harness';
import {
  closeResult,
  confirmWithPin,
  enterAmount,
  openBalance,
  press,
  pressBack,
  pressUntil,
  see,
  shown,
  shownText,
} from './steps';
import { test } from './wallet';

const OWN = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';
/**
 * Mixed case in an Ethereum address encodes a checksum, and lower case carries none. The same text
 * is typed into the form and used as the key for reading the receiver's balance.
 */
const LANDLORD = '0x7bB0F9e8a4E0E2d9C1d9F6b7A3da7E7C1A1B2C3D'.toLowerCase();

/**
 * The locator is evaluated anew at each use, so after another transfer it points at whichever row
 * is then at index 0.
 */
const latestRow = (page: Page) => shown(page, 'balance-transaction-list-item-0').first();

/** Returns the text beside a label on the topmost screen. */
async function readFact(page: Page, label: string) {
  // Screens below the topmost one can stay in the page, so the last match is taken. Two levels up
  // is the element that holds both the label and its value.
  const row = shownText(page, label).last().locator('xpath=../..');
  // A row reads "Will Receive\n0.25 ETH". Dropping the first line leaves "0.25 ETH", and a value
  // of several lines is joined with spaces.
  return (await row.innerText()).split('\n').slice(1).join(' ').trim();
}

async function confirm(page: Page) {
  await confirmWithPin(page);
  await closeResult(page);
}

/**
 * Starts from an open balance screen. Both steps use a button with the same test id, so the wait
 * for "Transaction" keeps the second click from landing on the form.
 */
async function pay(page: Page, amount: string) {
  await enterAmount(page, amount);
  await page.getByTestId('send-to-text-input').fill(LANDLORD);
  await shown(page, 'send-next-button').click();
  await see(page, 'Transaction');
  await shown(page, 'send-next-button').click();
  await confirm(page);
}

test('a pending transfer is replaced by one with a higher fee and arrives once, and its receiver becomes a contact', async ({
  page,
  sandbox,
}) => {
  const { chains, clock } = sandbox;
  await openBalance(page, 'ETH');
  await pay(page, '0.1');
  // Puts the first transfer into a block, so that only the second one is pending and can be
  // replaced.
  chains.mine();
  clock.set(Date.now());
  // Read after the 0.1 ETH has arrived, so the differences below cover only the second transfer.
  const before = chains.balance('ETH', LANDLORD);
  await pay(page, '0.25');

  // The balance has just reappeared, and ignores presses for a moment.
  await pressUntil(latestRow(page), shown(page, 'replace-button'));
  await shown(page, 'replace-button').click();
  await see(page, 'Will Receive');
  expect(await readFact(page, 'Will Receive')).toBe('0.25 ETH');
  // Kept until the end, where it must equal the fee of the transaction that was really mined.
  const fee = await readFact(page, 'Network Fee');
  // Two quick presses must count as one: a single PIN entry and a single result follow.
  await page.getByRole('button', { name: 'Ok, I understand' }).dblclick();
  await confirm(page);
  // 10^18 / 4 wei is 0.25 ETH. The sandbox counts the transfer before it is mined. If the original
  // and its replacement both counted, the difference would be 0.5 ETH, here or after mining.
  expect(chains.balance('ETH', LANDLORD) - before).toBe(10n ** 18n / 4n);
  await expect.poll(() => latestRow(page).innerText()).toContain('Unconfirmed');
  // The transfer and its replacement are both still pending, because either of them may get into the next block.
  const rows = page.getByTestId(/^balance-transaction-list-item-\d+$/).filter({ hasText: '0.25', visible: true });
  expect(await rows.getByText('Unconfirmed').count()).toBe(2);
  chains.mine();
  expect(chains.balance('ETH', LANDLORD) - before).toBe(10n ** 18n / 4n);
  await shown(page, 'sync-button').first().click();
  // Waiting needs a single match, so exactly one of the two rows may be revoked.
  await rows.getByText('Revoked').waitFor();

  // On a busy machine, a press shortly after the update is sometimes lost.
  await pressUntil(rows.getByText('Confirmed', { exact: true }), shownText(page, 'Block').first());
  const [record] = chains.history('ETH', OWN).records;
  // The record holds wei: a fee of 420000000000000 would have to be shown as "0.00042 ETH".
  expect(fee).toBe(`${Number(record?.fee) / 1e18} ETH`);
  // The first transfer used nonce 0 and the second nonce 1. A replacement must reuse the nonce of
  // what it replaces, as a 2 here would mean a separate payment.
  expect(await readFact(page, 'Nonce')).toBe('1');
  expect(await readFact(page, 'Block')).toBe(String(record?.block));
  expect(await page.getByText('(gwei)').innerText()).toBe(`${Number(record?.gas?.price) / 1e9} (gwei)`);
  await page.getByRole('button', { name: 'Copy' }).last().click();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(`${sandbox.url}/node/eth/tx/${record?.hash}`);
  await saveScreenshot(page, 'transaction-details');

  await page.getByTestId('transaction-detail-to').click();
  await shownText(page, 'Add to contacts').first().click();
  await page.getByTestId('contact-name-input').getByRole('textbox').fill('Landlord');
  await page.getByTestId('contact-submit-button').click();
  // The form disappears once the contact is saved. Going back earlier could interrupt that.
  await page.getByTestId('contact-submit-button').waitFor({ state: 'detached' });
  await page.goBack();
  await enterAmount(page, '0.1');
  // The search finds "Landlord" by the beginning of its name, in lower case.
  await page.getByTestId('send-to-text-input').fill('@land');
  await see(page, 'Landlord');
});

test('a coin has a price chart for each period, and can be rated', async ({ page, sandbox }) => {
  await openBalance(page, 'BTC');
  await page.getByRole('tab', { name: 'Price', exact: true }).click();
  const curve = page.getByRole('img', { name: 'Price' }).locator('path');
  await curve.waitFor();
  // Holds the outline of each curve seen so far. A new period must draw one that isn't in the set,
  // which also rules out a chart that merely kept the old curve.
  const curves = new Set([await curve.getAttribute('d')]);
  for (const [period, days] of Object.entries({ '24H': '1', '1Y': '365' })) {
    // A press may miss the button while the screen still scrolls.
    await pressUntil(page.getByRole('tab', { name: period }), page.getByRole('tab', { name: period, selected: true }));
    await expect.poll(async () => curves.has(await curve.getAttribute('d')), { message: period }).toBe(false);
    curves.add(await curve.getAttribute('d'));
    const asked = sandbox.requests('GET /coingecko').filter(({ path }) => path.endsWith('market_chart'));
    // The newest chart request must ask for the right number of days, for example 365 for "1Y".
    // Query values are texts, hence the quotes.
    expect(asked.at(-1)?.query.get('days'), period).toBe(days);
  }
  await saveScreenshot(page, 'price');

  await page.getByRole('tab', { name: 'Token Info', exact: true }).click();
  await press(page, 'Rate it now');
  await page.getByTestId('confirm-rate-btn').waitFor();
  await page.getByTestId('rateFlatList').last().getByRole('radio', { name: '4/5' }).first().click();
  await page.getByTestId('confirm-rate-btn').click();
  await page.getByTestId('confirm-rate-btn').waitFor({ state: 'detached' });
  // The second attempt must lead to the notice about voting again instead of the form.
  await press(page, 'Rate it now');
  await page.getByText('to vote again').waitFor();
});

test('a token that is turned on in the search appears on the home screen', async ({ page }) => {
  await page.getByTestId('home-filter-button').click();
  await page.getByTestId('inputSearch').getByRole('textbox').fill('uni');
  const toggle = page.getByRole('switch', { name: 'UNI' }).first();
  await toggle.click();
  await saveScreenshot(page, 'token-search');
  await pressBack(page);
  // This is the home screen's own search field, which narrows the list to the new token.
  await page.getByRole('textbox').first().fill('uni');
  await see(page, 'UNI');
  await saveScreenshot(page, 'home-with-token');
});
