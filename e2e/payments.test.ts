/** Tests for payment requests: one wallet creates a request, another one scans and pays it. */
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { ZEL_ADDRESS } from '../src/config/tokens';
import { holdBeforeCamera } from './camera';
import { checkAccessibility, openContext } from './harness';
import {
  confirmWithPin,
  enterWrongPin,
  inGroups,
  openBalance,
  press,
  pressBack,
  restoreWallet,
  see,
  shownText,
  typePin,
} from './steps';
import { test as base } from './wallet';

const OTHER_WORDS = 'legal winner thank year wave sausage worth useful legal winner thank yellow';

/**
 * The wallet that gets paid. It is shared by the whole file, so its balance and history grow from
 * test to test. Tests therefore compare with a value taken before the payment, not with a fixed
 * total.
 */
const test = base.extend('receiver', { scope: 'file' }, async ({ browser, sandbox }, { onCleanup }) => {
  const context = await openContext(browser, sandbox, []);
  onCleanup(() => context.close());
  const page = await context.newPage();
  await page.goto('/');
  await restoreWallet(page, OTHER_WORDS);
  // Closes the explanation that appears when a token's balance is opened. The click fails if the explanation has
  // already disappeared with its screen.
  const understand = (button: Locator) => button.click({ timeout: 1000 }).catch(() => {});
  // Playwright calls the handler when the explanation gets in the way of an action on this page,
  // so the steps below needn't expect it.
  await page.addLocatorHandler(page.getByText('Ok, I understand'), understand);
  return page;
});

/** Creates a payment request. Returns the text in its QR code. */
async function request(page: Page, asset: string, amount: string, description: string, currency?: string) {
  await page.getByTestId('menu-home-button').click();
  await openBalance(page, asset);
  await page.getByTestId('balance-request-button').click();
  await page.getByTestId('request-next-button').waitFor();
  await checkAccessibility(page, 'request-amount');
  // The currency must be chosen before typing, because it decides what the number means: with
  // "USD", "10" asks for ten dollars' worth of the asset.
  if (currency) await page.getByRole('radio', { name: currency }).click();
  await page.keyboard.type(amount);
  await page.getByTestId('request-next-button').click();
  await page.getByRole('textbox', { name: 'Description (Optional)' }).fill(description);
  await checkAccessibility(page, 'request-description');
  await page.getByTestId('request-next-button').click();
  // The image's accessible name contains the text of the QR code, so no decoding is needed. The
  // role query matches a part of that name.
  const code = (await page.getByRole('img', { name: '"type":"invoice"' }).getAttribute('aria-label')) ?? '';
  await checkAccessibility(page, 'request-card');
  // One press for each screen opened above, which leads back to the balance. The names only count
  // the presses.
  for (const _ of ['card', 'description', 'amount']) await pressBack(page);
  return code;
}

async function scan(page: Page, asset: string, code: string) {
  await openBalance(page, asset);
  // The code is held up before the scanner opens, so that the scanner has something to read from
  // the start.
  holdBeforeCamera(code);
  await page.getByTestId('balance-scan-button').click();
}

const confirm = (page: Page) => page.getByTestId('payment-button').click();

// `units` is the amount in the smallest unit that the chain counts: six decimals turn 3.5 ZEL into
// 3,500,000, and eight turn 0.0123 BTC into 1,230,000. Without `token`, the coin's own balance is
// compared.
test.for<{ name: string; coin: 'TRX' | 'BTC'; amount: string; units: bigint; token?: string }>([
  { name: 'TRX', coin: 'TRX', amount: '1234.567891', units: 1_234_567_891n },
  { name: 'BTC', coin: 'BTC', amount: '0.0123', units: 1_230_000n },
  { name: 'ZEL', coin: 'TRX', amount: '3.5', units: 3_500_000n, token: ZEL_ADDRESS },
])(
  'a request for $name from one wallet is paid by another',
  async ({ name, coin, amount, units, token }, { page, receiver, sandbox }) => {
    // The quotes in the description have to survive being escaped in the code's JSON and read back
    // by the payer.
    const code = await request(receiver, name, amount, 'Rent, "March"');
    const { address } = JSON.parse(code);
    const before = sandbox.chains.balance(coin, address, token);

    await scan(page, name, code);
    await page.getByTestId('payment-receiver').getByText(inGroups(address)).waitFor();
    // Removes thousands separators, so "1,234.567891 TRX" matches the amount as it was typed.
    expect((await page.getByTestId('payment-amount').innerText()).replaceAll(',', '')).toBe(`${amount} ${name}`);
    expect(await page.getByTestId('payment-description').innerText()).toBe('Rent, "March"');
    await confirm(page);
    await confirmWithPin(page);
    await see(page, 'SUCCESS');
    expect(sandbox.chains.balance(coin, address, token) - before).toBe(units);
    await page.goBack();
    await page.getByTestId('payment-button').waitFor({ state: 'detached' });
  },
);

test('a scanned request for another coin is refused, and the scanner keeps running', async ({ page, receiver }) => {
  const code = await request(receiver, 'BTC', '0.01', '');
  // Only the address is replaced. The other fields still ask for Bitcoin, although the scan starts
  // from the TRX balance.
  await scan(page, 'TRX', JSON.stringify({ ...JSON.parse(code), address: 'TCc7PhZZ9Por46XLjikvTAuHd9WoZCVqCZ' }));
  await see(page, /unsupported account for the requested token.*Bitcoin/);
  await press(page, 'OK');
  // The same QR code is still in front of the camera, so the wallet refuses it a second time.
  await press(page, 'OK');
  await page.goBack();
});

test('a wrong PIN pays nothing, and the right one pays once, even after a double tap', async ({
  page,
  receiver,
  sandbox,
}) => {
  const code = await request(receiver, 'TRX', '10', '', 'USD');
  const { address } = JSON.parse(code);
  // Counts the receiver's records, including those of earlier tests, so only the difference from
  // `before` matters. The count can't grow beyond the limit of 1000.
  const payments = () => sandbox.chains.history('TRX', address, { limit: 1000 }).records.length;
  const before = payments();
  await scan(page, 'TRX', code);
  // 9.99 is accepted as well, one cent below the 10 USD requested.
  await see(page, /^= (10\.00|9\.99) USD$/);
  await confirm(page);
  await enterWrongPin(page);
  await page.getByTestId('pin-pad-back-button').click();
  expect(payments()).toBe(before);
  // Both taps land before the PIN is entered, and the PIN is entered once. The count must then
  // have grown by exactly one.
  await page.getByTestId('payment-button').dblclick();
  await confirmWithPin(page);
  await see(page, 'SUCCESS');
  expect(payments()).toBe(before + 1);
});

test('a link requests a payment, and the user chooses the account that pays', async ({ page, receiver, sandbox }) => {
  // This request serves only to learn the receiver's address. Its 7 TRX are never paid; the link
  // below asks for 2 USD instead.
  const { address } = JSON.parse(await request(receiver, 'TRX', '7', ''));
  const before = sandbox.chains.balance('TRX', address);
  const asked = { address, amount: '2', data: 'Tickets', tokenId: '1', tokenName: 'Tron', currency: 'USD' };
  await page.goto(`/qrcode?${new URLSearchParams(asked)}`);
  // Opening the link loads the app anew, so it asks for the PIN before it shows the payment.
  await typePin(page);
  await see(page, 'Tickets');
  await checkAccessibility(page, 'payment');
  // This first press leads to the choice of an account. The second one, after the choice, leads to
  // the PIN.
  await confirm(page);
  await shownText(page, 'TRX Main Account').last().click();
  await page.getByRole('button', { name: 'Confirm Payment' }).waitFor();
  const shown = await page.getByTestId('payment-amount').innerText();
  await confirm(page);
  await confirmWithPin(page);
  await see(page, 'SUCCESS');
  const paid = sandbox.chains.balance('TRX', address) - before;
  // The price in TRX isn't known beforehand, so the amount shown is compared with the amount
  // received: 2,500,000 units must have been shown as "2.5 TRX".
  expect(`${Number(paid) / 1e6} TRX`).toBe(shown);
});
