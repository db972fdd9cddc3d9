/** Tests that all screens show the same amount and the same value for an account. */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { Reply } from '../sandbox/types';
import { saveScreenshot, test } from './harness';
import { press, pressBack, restoreWallet, shown, typePin } from './steps';

/**
 * The Bitcoin address that receives the additional coins in the first test.
 */
const ADDRESS = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';

/** Collects the amount and the value of the Bitcoin account from each screen that shows them. */
async function readFigures(page: Page) {
  const amounts: string[] = [];
  const values: string[] = [];
  // Takes the first line that is only a decimal number, and the first line end such as "≈
  // 15,000.00 USD". From "BTC\n0.25\n≈ 15,000.00 USD" it notes "0.25" and "≈ 15,000.00 USD". A
  // text without a match adds nothing.
  const note = (text: string) => {
    amounts.push(...(/^\d+\.\d+$/m.exec(text) ?? []));
    values.push(...(/≈ [\d,]+\.\d\d [A-Z]{3}$/m.exec(text) ?? []));
  };
  // The walk starts and ends on the home screen, and each screen that is opened is left again.
  // That is why the caller can repeat it.
  await shown(page, 'home-familyItem-0').click();
  await shown(page, 'balance-family-select').click();
  note(await shown(page, 'select-account-0').innerText());
  await pressBack(page);
  await shown(page, 'balance-send-button').click();
  note(await shown(page, 'select-token-dropdown-button').innerText());
  await pressBack(page);
  const balance = await shown(page, 'balance-content').innerText();
  // Skips the text above the account's name, because it contains the price of a bitcoin.
  note(balance.slice(balance.indexOf('BTC Main Account')));
  await pressBack(page);
  note(await shown(page, 'home-familyItem-0').innerText());
  await shown(page, 'home-chart-account-icon').click();
  const ring = await page.getByText('Distribution', { exact: true }).locator('xpath=ancestor::*[4]').innerText();
  // Skips what stands before the Bitcoin entry, so that no other figure is noted first. Without
  // such an entry, `indexOf` gives -1 and a single character remains, which matches neither
  // pattern.
  note(ring.slice(ring.indexOf('BTC')));
  await pressBack(page);
  return { amounts, values };
}

async function expectSameFigures(page: Page, amount: string, currency: string) {
  // Reduces the figures to the distinct ones. If all screens agree, one amount and one value
  // remain; with "0.25" and "0.75" there would be two, and the comparison fails.
  const read = async () => {
    const { amounts, values } = await readFigures(page);
    return { amounts: [...new Set(amounts)], values: [...new Set(values)] };
  };
  // Reads all screens again if they differ, because a price may have changed between two of them.
  const value = expect.stringMatching(new RegExp(`${currency}$`));
  // The long timeout leaves room for several rounds, as each one opens many screens.
  await expect.poll(read, { timeout: 30_000 }).toEqual({ amounts: [amount], values: [value] });
}

/**
 * Ends on the home screen, where `readFigures` has to start.
 */
async function chooseCurrency(page: Page, currency: string) {
  await shown(page, 'menu-settings-button').click();
  await page.getByTestId('settings-currency-button').click();
  await press(page, currency);
  await press(page, 'OK');
  await shown(page, 'menu-home-button').click();
}

test('every screen shows the same amount and value: after a transfer, in another currency, and after a restart', async ({
  openWallet,
  sandbox,
}) => {
  const page = await openWallet();
  await restoreWallet(page);
  await page.getByText('11 accounts / 20 cryptos').waitFor();
  await expectSameFigures(page, '0.25', 'USD');

  // 50,000,000 satoshis are 0.5 BTC, which raises the balance from 0.25 to 0.75.
  sandbox.chains.fund('BTC', ADDRESS, 50_000_000n);
  await shown(page, 'home-familyItem-0').click();
  await shown(page, 'sync-button').click();
  // Waits for the new balance to arrive before the screens are compared.
  await page.getByTestId('balance-total-value').getByText('0.75').waitFor();
  await pressBack(page);
  await expectSameFigures(page, '0.75', 'USD');

  await chooseCurrency(page, 'JPY');
  await expectSameFigures(page, '0.75', 'JPY');
  // After the restart, both the chosen currency and the amount must still be there.
  await page.reload();
  await typePin(page);
  await expectSameFigures(page, '0.75', 'JPY');
});

test("while there are no prices in yen, values stay in dollars and aren't added to a total in yen", async ({
  openWallet,
  sandbox,
  errors,
}) => {
  const page = await openWallet();
  await restoreWallet(page);
  await page.getByText('11 accounts / 20 cryptos').waitFor();
  // The dollar values must have arrived before the prices are cut off, or there would be nothing
  // to keep showing.
  await shown(page, 'home-familyItem-0').getByText('USD').waitFor();
  for (const route of ['/wallet/portfolio', '/prices', '/coingecko']) sandbox.steer(route, new Reply(503));
  await chooseCurrency(page, 'JPY');
  await page.getByText('Balances could not be updated').waitFor();
  await saveScreenshot(page, 'figures-home');
  await shown(page, 'home-chart-account-icon').click();
  await saveScreenshot(page, 'figures-ring');
  await pressBack(page);
  await shown(page, 'home-familyItem-0').click();
  await shown(page, 'balance-content')
    .getByText(/≈ .* USD/)
    .first()
    .waitFor();
  await saveScreenshot(page, 'figures-card');
  // Only this route works again. The other two keep failing, so Bitcoin gets a value in yen while
  // the portfolio can't be updated.
  sandbox.release('/prices');
  await shown(page, 'sync-button').click();
  await shown(page, 'balance-content')
    .getByText(/≈ .* JPY/)
    .first()
    .waitFor();
  await pressBack(page);
  await saveScreenshot(page, 'figures-mixed-home');
  const worth = (await shown(page, 'home-familyItem-0').innerText()).match(/≈ (.*) JPY/)?.[1];
  // The total must equal the value of Bitcoin alone. If that is "≈ 1,234.00 JPY", the total reads
  // "¥ 1,234.00"; dollar values added as if they were yen would change it.
  expect(await page.getByTestId('home-amount-value').innerText()).toBe(`¥ ${worth}`);
  await shown(page, 'home-chart-account-icon').click();
  // Bitcoin is the only part of the ring, because values in dollars are left out there too.
  await page.getByText('100.00%').waitFor();
  await saveScreenshot(page, 'figures-mixed-ring');
  // Recorded errors begin with the status, so the provoked 503 replies are filtered out and
  // anything else fails the test. `splice` also empties the list, which `openWallet` checks at the
  // end.
  expect(errors.splice(0).filter((error) => !error.startsWith('503'))).toEqual([]);
});
