/** One wallet asks for money, another one scans the request and pays. */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { ZEL_ADDRESS } from '../src/config/tokens';
import { holdBeforeCamera } from './camera';
import { openContext } from './harness';
import { PIN, restoreWallet } from './steps';
import { test as base } from './wallet';

const OTHER_WORDS = 'legal winner thank year wave sausage worth useful legal winner thank yellow';

const test = base.extend('receiver', { scope: 'file' }, async ({ browser, sandbox }, { onCleanup }) => {
  const context = await openContext(browser, sandbox, []);
  onCleanup(() => context.close());
  const page = await context.newPage();
  await page.goto('/');
  await restoreWallet(page, OTHER_WORDS);
  return page;
});

const seen = (page: Page, text: string | RegExp) =>
  page.getByText(text, { exact: true }).filter({ visible: true }).first().waitFor();
const back = (page: Page) => page.getByTestId('navigation-header-back-button').filter({ visible: true }).last().click();
const open = (page: Page, name: string) =>
  page.getByText(name, { exact: true }).filter({ visible: true }).first().click();

/** Answers the text in the request's code. */
async function request(page: Page, asset: string, amount: string, description: string, currency?: string) {
  await page.getByTestId('menu-home-button').click();
  await open(page, asset);
  await page.getByTestId('balance-request-button').click();
  await page.getByTestId('request-next-button').waitFor();
  if (currency) await page.getByRole('radio', { name: currency }).click();
  await page.keyboard.type(amount);
  await page.getByTestId('request-next-button').click();
  await page.getByRole('textbox', { name: 'Description (Optional)' }).fill(description);
  await page.getByTestId('request-next-button').click();
  const code = await page.getByRole('img', { name: '"type":"invoice"' }).getAttribute('aria-label');
  for (const _ of ['card', 'description', 'amount']) await back(page);
  return code as string;
}

async function scan(page: Page, asset: string, code: string) {
  await open(page, asset);
  holdBeforeCamera(code);
  await page.getByTestId('balance-scan-button').click();
}

const confirm = (page: Page) => page.getByTestId('payment-button').click();

test.for<[name: string, coin: 'TRX' | 'BTC', amount: string, units: bigint, token?: string]>([
  ['TRX', 'TRX', '1234.567891', 1_234_567_891n],
  ['BTC', 'BTC', '0.0123', 1_230_000n],
  ['ZEL', 'TRX', '3.5', 3_500_000n, ZEL_ADDRESS],
])(
  '%s that one wallet asks for are paid by another',
  async ([name, coin, amount, units, token], { page, receiver, sandbox }) => {
    const code = await request(receiver, name, amount, 'Rent, "March"');
    const { address } = JSON.parse(code);
    const before = sandbox.chains.balance(coin, address, token);

    await scan(page, name, code);
    await page.getByTestId('payment-receiver').getByText(address).waitFor();
    expect((await page.getByTestId('payment-amount').innerText()).replaceAll(',', '')).toBe(`${amount} ${name}`);
    expect(await page.getByTestId('payment-description').innerText()).toBe('Rent, "March"');
    await confirm(page);
    await seen(page, 'Enter your PIN');
    await page.keyboard.type(PIN);
    await seen(page, 'SUCCESS');
    expect(sandbox.chains.balance(coin, address, token) - before).toBe(units);
    await page.goBack();
    await page.getByTestId('payment-button').waitFor({ state: 'detached' });
  },
);
