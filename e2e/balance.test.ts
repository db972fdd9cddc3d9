/** Tests for the balance screen: balances, the pages of the history, and swiping between accounts. */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { ZEL_ADDRESS } from '../src/config/tokens';
import { ACCOUNT_TYPE, COIN } from '../wallet-sdk/coins';
import { saveScreenshot, test } from './harness';
import { openBalance, placeOf, press, restoreWallet, shown, typePin } from './steps';

const TRON = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
const RIPPLE = 'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3';
const SAVINGS = { address: 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2', name: 'Savings' };

const row = (page: Page, index: number) => page.getByTestId(`balance-transaction-list-item-${index}`);
/** Returns the text of the newest transaction's row in one line, without icons. */
const latest = async (page: Page) => (await row(page, 0).innerText()).replace(/[^\w.,:]+/g, ' ').trim();

async function openFromHome(page: Page, name: string) {
  await shown(page, 'menu-home-button').click();
  await openBalance(page, name);
  await shown(page, 'balance-content').waitFor();
}

/**
 * Adds a second TRON account that the wallet only watches. Writes the account directly into the stored database file.
 */
async function watchSavings(page: Page) {
  // The object's order counts: watchSavings takes both the column names and the column values from
  // it.
  const fields = {
    type: ACCOUNT_TYPE.READONLY,
    family: COIN.TRX,
    hide: false,
    showOnHome: true,
    createdAt: Date.now(),
  };
  const account = { id: `${COIN.TRX}-${SAVINGS.address}`, ...SAVINGS, ...fields };
  // One line per column, an equals sign followed by JSON: the name becomes ="Savings", and hide
  // becomes =false.
  const columns = Object.values(account).map((value) => `=${JSON.stringify(value)}`);
  // The header lists the column names in the same order as the value lines below, because both
  // come from the same object.
  const text = [`Account2 ${Object.keys(account).join(' ')}`, '[1000000]', ...columns].join('\n');
  await page.evaluate(
    (text) =>
      new Promise((resolve, reject) => {
        // Opens the database in its present version. The wallet must have created it before,
        // because a new, empty one would have no store named 'texts'.
        const opening = indexedDB.open('pelora-records');
        opening.onsuccess = () => {
          const transaction = opening.result.transaction('texts', 'readwrite');
          transaction.objectStore('texts').put(text, ['Realm.accounts2', 1_000_000]);
          transaction.onabort = reject;
          // Resolves when the whole transaction is complete, not just the put. Otherwise the
          // reload below could come before the record is stored.
          transaction.oncomplete = resolve;
        };
      }),
    text,
  );
  await page.reload();
  await typePin(page);
}

test('every coin shows its balance and its history, and a swipe leads to the next account', async ({
  openWallet,
  sandbox,
}) => {
  const { fund } = sandbox.chains;
  // Amounts are in the smallest unit, so this is 7 TRX. It comes on top of a balance the sandbox
  // already has: 25,000 + 7 gives the 25,007.00 expected below.
  fund('TRX', TRON, 7_000_000n);
  fund('TRX', TRON, 2_500_000n, ZEL_ADDRESS);
  fund('BTC', 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu', 50_000_000n);
  fund('ETH', '0x9858EfFD232B4033E47d90003D41EC34EcaEda94', 10n ** 18n);
  // Payments of 1 to 42 XRP add up to 903 XRP, which lifts the balance from 1,500 to 2,403. The
  // last and largest one must be at the top of the history.
  for (let drops = 1; drops <= 42; drops++) fund('XRP', RIPPLE, BigInt(drops) * 1_000_000n);
  const page = await openWallet();
  await restoreWallet(page);

  // The newest entry for TRX is a payment in ZEL, because the token's transfers also appear in the
  // history of the TRON account.
  for (const { name, total, payment } of [
    { name: 'TRX', total: '25,007.00', payment: 'RECEIVED 2.5 ZEL Confirmed' },
    { name: 'BTC', total: '0.75', payment: 'RECEIVED 0.5 BTC Confirmed' },
    { name: 'ETH', total: '3.00', payment: 'RECEIVED 1 ETH Confirmed' },
    { name: 'ZEL', total: '40,002.5', payment: 'RECEIVED 2.5 ZEL Confirmed' },
    { name: 'XRP', total: '2,403.00', payment: 'RECEIVED 42 XRP Confirmed' },
  ]) {
    await openFromHome(page, name);
    await expect.poll(() => page.getByTestId('balance-total-value').first().innerText(), { message: name }).toBe(total);
    await expect.poll(() => latest(page), { message: name }).toContain(payment);
    // The explanation covers the balance when the token is opened, so it has to be confirmed
    // before the next coin.
    if (name === 'ZEL') {
      await page.getByText('ZEL is a token of the Tron blockchain').waitFor();
      await saveScreenshot(page, 'balance-explanation');
      await press(page, 'Ok, I understand');
    }
    await saveScreenshot(page, `balance-${name}`);
  }

  const more = page.getByText('LOAD MORE');
  // The history has 45 entries: the 42 payments from above and 3 older ones. Pages of 20 make 20,
  // 40 and finally 45 rows.
  for (const rows of [20, 40, 45]) {
    const last = row(page, rows - 1);
    await expect
      .poll(
        async () => {
          // Wheel events go to whatever is under the mouse, so the pointer must be over the list.
          // Scrolling is repeated until the last row is there.
          await page.mouse.move(200, 600);
          await page.mouse.wheel(0, 2000);
          return last.isVisible();
        },
        { message: `${rows} rows` },
      )
      .toBe(true);
    // Rows count from 0, so row 20 would be the 21st. It must not exist before the next page is
    // requested.
    expect(await row(page, rows).count(), `only ${rows} rows`).toBe(0);
    if (rows < 45) await more.click();
  }
  expect(await more.count()).toBe(0);
  await page.mouse.wheel(0, -2500);
  await row(page, 22).waitFor();

  await watchSavings(page);
  await openFromHome(page, 'TRX');
  await shown(page, 'balance-receive-button').waitFor();
  // Paid only now, so the amount can show up only if the swipe really loads the history of the
  // second account.
  fund('TRX', SAVINGS.address, 9_000_000n);
  await page.getByTestId('balance-account-name').first().hover();
  await page.mouse.wheel(300, 0);
  await page.getByRole('button', { name: 'TRX Main Account' }).waitFor();
  await expect.poll(() => latest(page)).toContain('RECEIVED 9 TRX');
  expect(await shown(page, 'balance-receive-button').count(), 'a watched account has no actions').toBe(0);
  await saveScreenshot(page, 'balance-second-account');

  // A mouse without a horizontal wheel works, too: a click on the visible edge of the previous account's card shows
  // that account, and the row of buttons can be dragged.
  const { y } = await placeOf(page.getByTestId('balance-account-name').first());
  // Six pixels from the left edge, only the previous account's card can be hit.
  await page.mouse.click(6, y);
  const buy = shown(page, 'balance-buy-button');
  const { x: before, y: top } = await placeOf(buy);
  expect(before).toBeGreaterThan(390);
  await page.mouse.move(330, top + 40);
  await page.mouse.down();
  // The drag covers 310 pixels to the left. Intermediate steps produce several move events, as a
  // real drag does.
  await page.mouse.move(20, top + 40, { steps: 5 });
  await page.mouse.up();
  await expect.poll(async () => (await buy.boundingBox())?.x).toBeLessThan(390 - 71);
});
