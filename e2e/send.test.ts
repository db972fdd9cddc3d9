/**
 * Tests for payments, from the home screen to the entry in the history. All tests share one restored wallet. The
 * receivers are the second accounts of the same mnemonic.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { Reply } from '../sandbox/types';
import { TETHER_TOKEN_ADDRESS, ZEL_ADDRESS } from '../src/config/tokens';
import { formatNumber } from '../src/utils/amounts';
import { ACCOUNT_TYPE, COIN } from '../wallet-sdk/coins';
import { openWallet as openSdk } from '../wallet-sdk/testWallet';
import { holdBeforeCamera } from './camera';
import { saveScreenshot } from './harness';
import { goAway, inGroups, PIN, press, pressUntil, WORDS } from './steps';
import { test } from './wallet';

const DECIMALS = { TRX: 6, BTC: 8, ETH: 18, XRP: 6, BNB: 8 } as const;
type Coin = keyof typeof DECIMALS;
const COINS = Object.keys(DECIMALS) as Coin[];

async function addressesOf(vaultNumber: number) {
  const sdk = openSdk();
  await sdk.generateKeyStore(PIN, WORDS);
  const addresses = {} as Record<Coin, string>;
  for (const coin of COINS) {
    addresses[coin] = (await sdk.addAccount(PIN, COIN[coin], ACCOUNT_TYPE.MNEMONIC, { vaultNumber })).address;
  }
  return addresses;
}
const [own, others] = await Promise.all([addressesOf(0), addressesOf(1)]);

const next = (page: Page) => page.getByTestId('send-next-button').click();
const back = (page: Page) => page.getByTestId('navigation-header-back-button').filter({ visible: true }).last().click();
const seen = (page: Page, text: string | RegExp) =>
  page.getByText(text, { exact: true }).filter({ visible: true }).waitFor();

async function openSend(page: Page, name: string) {
  await page.getByText(name, { exact: true }).filter({ visible: true }).first().click();
  await page.getByTestId('balance-send-button').click();
  await page.getByTestId('container-key-pad').filter({ visible: true }).waitFor();
}

async function typePin(page: Page, pin = PIN) {
  await seen(page, 'Enter your PIN');
  await page.keyboard.type(pin);
}

/** Waits for the result of a payment and closes it, because waiting until it closes automatically would take longer. */
async function leaveOutcome(page: Page, outcome = 'SUCCESS') {
  await seen(page, outcome);
  await page.goBack();
  await page.getByText(outcome, { exact: true }).waitFor({ state: 'detached' });
}

/** Returns the number beside a label of the payment's summary. */
async function readNumber(page: Page, label: string) {
  const row = page.getByText(label, { exact: true }).filter({ visible: true }).last().locator('xpath=../..');
  return (
    (await row.innerText())
      .split('\n')
      .at(-1)
      ?.replace(/[^\d.]/g, '') ?? ''
  );
}

const inBaseUnits = (amount: string, decimals: number) => {
  const [whole = '0', fraction = ''] = amount.split('.');
  return BigInt(whole + fraction.padEnd(decimals, '0'));
};

const type = (page: Page, address: string) => page.getByTestId('send-to-text-input').fill(address);

async function paste(page: Page, address: string) {
  await page.evaluate((text) => navigator.clipboard.writeText(text), `  ${address}\n`);
  await page.getByTestId('copy-button').click();
}

async function scan(page: Page, text: string) {
  holdBeforeCamera(text);
  await page.getByTestId('qrcode-button').click();
  // Waits until the camera has replaced the address field. Before that, the test could still press "Next".
  await page.locator('input[data-testid=send-to-text-input]').waitFor({ state: 'detached' });
}

test.for<[name: string, coin: Coin, amount: string, choose: typeof type, code: string, memo: string, token?: string]>([
  ['TRX', 'TRX', '1234.567891', type, others.TRX, ''],
  ['ZEL', 'TRX', '3', paste, others.TRX, '', ZEL_ADDRESS],
  ['BTC', 'BTC', '0.01', scan, `bitcoin:${others.BTC}`, ''],
  ['ETH', 'ETH', '0.25', paste, others.ETH.toLowerCase(), ''],
  ['XRP', 'XRP', '30', type, others.XRP, '4294967295'],
  ['BNB', 'BNB', '0.5', scan, others.BNB, 'Rent, March'],
])(
  'a payment in %s arrives, and is in the history',
  async ([name, coin, amount, choose, code, memo, token], { page, sandbox }) => {
    const received = () => sandbox.chains.balance(coin, others[coin], token);
    const before = received();
    // Closes the explanation that appears a while after a token's balance was opened.
    if (token) await page.addLocatorHandler(page.getByText('Ok, I understand'), (button) => button.click());
    await openSend(page, name);
    await page.keyboard.type(amount);
    await next(page);
    await choose(page, code);
    if (memo) await page.getByTestId('send-memo-input').getByRole('textbox').fill(memo);
    await seen(page, inGroups(others[coin]));
    await next(page);
    await seen(page, 'Transaction');
    await seen(page, inGroups(others[coin]));
    const willReceive = inBaseUnits(await readNumber(page, 'Will Receive'), DECIMALS[coin]);
    await next(page);
    await typePin(page);
    await leaveOutcome(page);

    expect(received() - before).toBe(willReceive);
    expect(willReceive).toBe(inBaseUnits(amount, DECIMALS[coin]));
    expect(sandbox.chains.history(coin, others[coin]).records[0]?.memo ?? '').toBe(memo);
    const row = await page.getByTestId('balance-transaction-list-item-0').innerText();
    expect(row).toContain('SENT');
    expect(row).toContain(formatNumber(amount, false, DECIMALS[coin]));
    await pressUntil(
      page.getByTestId('balance-transaction-list-item-0'),
      page.getByTestId('transaction-detail-to').getByText(inGroups(others[coin])),
    );
  },
);

test('a new receiver is saved as a contact, and can be chosen from the list the next time', async ({ page }) => {
  await openSend(page, 'TRX');
  await page.keyboard.type('1');
  await next(page);
  await type(page, others.TRX);
  await page.getByTestId('contact-send-toggle').click();
  await page.getByTestId('send-contact-name-input').getByRole('textbox').fill('Ana Lima');
  await next(page);
  await typePin(page);
  await seen(page, 'New contact added.');
  await seen(page, 'Ana Lima');
  await back(page);

  await next(page);
  await page.getByTestId('address-button').click();
  await page.getByRole('tab', { name: /contacts/i }).click();
  await page.getByText('@ana_lima').click();
  await next(page);
  await seen(page, 'Transaction');
  await seen(page, 'Ana Lima');
  for (const _ of ['summary', 'recipient', 'amount']) await back(page);
});

test("USDT isn't sent while the account can't pay for the energy, and its TRX isn't spent", async ({
  page,
  sandbox,
}) => {
  const received = () => sandbox.chains.balance('TRX', others.TRX, TETHER_TOKEN_ADDRESS);
  const before = received();
  const balance = sandbox.chains.balance('TRX', own.TRX);
  const account = sandbox.chains.tron.accounts.open(own.TRX);
  account.balance = 6_000_000n;
  await page.getByRole('textbox').first().fill('USDT');
  await page.getByText('ZEL', { exact: true }).first().waitFor({ state: 'hidden' });
  await openSend(page, 'TRC20');
  await page.keyboard.type('100');
  await next(page);
  await type(page, others.TRX);
  await next(page);
  await seen(page, /^You need [\d.]+ more TRX/);
  expect(await page.getByTestId('send-next-button').isDisabled()).toBe(true);
  await saveScreenshot(page, 'send-missing-trx');
  expect(account.balance).toBe(6_000_000n);

  account.balance = balance;
  await press(page, 'Retry');
  await next(page);
  await seen(page, 'Transaction');
  await next(page);
  await typePin(page);
  await leaveOutcome(page);
  expect(received() - before).toBe(100_000_000n);
});

test('a refused transfer is reported, and moves nothing', async ({ page, sandbox, errors }) => {
  const before = sandbox.chains.balance('BTC', own.BTC);
  sandbox.steer('POST /node/btc/api/v2/sendtx', new Reply(400, { error: 'no' }));
  await openSend(page, 'BTC');
  await page.keyboard.type('0.1');
  await next(page);
  await type(page, others.BTC);
  await next(page);
  await next(page);
  await typePin(page);
  await seen(page, 'Nothing was sent. You can try again.');
  await leaveOutcome(page, 'OPS! FAILED');
  sandbox.release();
  expect(sandbox.chains.balance('BTC', own.BTC)).toBe(before);
  expect(errors.splice(0)[0]).toBe(`400 POST ${sandbox.url}/node/btc/api/v2/sendtx/`);
});

/** Divides the delays of the page's timeouts by `times`. A second call with `1 / times` restores the normal delays. */
const quicken = (page: Page, times: number) =>
  page.evaluate((factor) => {
    const { setTimeout } = window;
    const quick = (run: () => void, pause = 0, ...given: []) => setTimeout(run, pause / factor, ...given);
    window.setTimeout = quick as typeof setTimeout;
  }, times);

test('a payment whose reply is lost is shown as unconfirmed, then as confirmed, and is paid once', async ({
  page,
  sandbox,
  errors,
}) => {
  const payments = () => sandbox.chains.history('BTC', others.BTC, { limit: 1000 }).records.length;
  const [before, paid] = [sandbox.chains.balance('BTC', others.BTC), payments()];
  await openSend(page, 'BTC');
  await page.keyboard.type('0.01');
  await next(page);
  await type(page, others.BTC);
  await next(page);
  await seen(page, 'Transaction');
  // The node accepts the payment, but the wallet gets no reply and can't look up the transaction either. So the wallet
  // doesn't know whether the payment was sent.
  const routes = ['POST /node/btc/api/v2/sendtx', 'GET /node/btc/api/v2/tx/', '/wallet/transactions/BTC'];
  for (const route of routes) sandbox.steer(route, 'cut');
  await quicken(page, 5);
  await next(page);
  await typePin(page);
  await seen(page, 'NOT CONFIRMED YET');
  await page.getByText('NOT CONFIRMED YET').waitFor({ state: 'detached' });
  const row = page.getByTestId('balance-transaction-list-item-0').first();
  await row.getByText('Unconfirmed').waitFor();

  // The wallet repeats its requests automatically until it gets a reply.
  sandbox.release();
  sandbox.chains.mine();
  await row.getByText('Confirmed', { exact: true }).waitFor();
  await quicken(page, 1 / 5);
  expect(sandbox.chains.balance('BTC', others.BTC) - before).toBe(1_000_000n);
  expect(payments() - paid).toBe(1);
  expect(errors.splice(0).length).toBeGreaterThan(0);
});

test.for<[Coin, to: string, fields: Record<string, string>]>([
  // This address has another type than the user's own, which changes the size of the transaction and so its fee.
  ['BTC', '1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2', { satsPerByte: '23' }],
  ['ETH', others.ETH, { gasPrice: '17', gasLimit: '21000' }],
])(
  '%s: the whole balance is sent with a fee that the user has entered',
  async ([coin, to, fields], { page, sandbox }) => {
    sandbox.chains.mine();
    const before = sandbox.chains.balance(coin, to);
    await openSend(page, coin);
    await page.getByTestId('100-percentage-button').filter({ visible: true }).click();
    await next(page);
    await type(page, to);
    await page.getByTestId('fee-selector-4').click();
    for (const [name, value] of Object.entries(fields)) {
      await page.getByTestId(`custom-fee-${name}`).getByRole('textbox').fill(value);
    }
    // Presses Next right after typing. The wallet must use the fee in the fields, not an earlier estimate.
    await next(page);
    await seen(page, 'The available total will be send subtracting the fee');
    const [willReceive, fee] = [await readNumber(page, 'Will Receive'), await readNumber(page, 'Network Fee')];
    await next(page);
    await typePin(page);
    await leaveOutcome(page);
    expect(sandbox.chains.balance(coin, to) - before).toBe(inBaseUnits(willReceive, DECIMALS[coin]));
    expect(sandbox.chains.history(coin, to).records[0]?.fee).toBe(inBaseUnits(fee, DECIMALS[coin]));
    expect(sandbox.chains.balance(coin, own[coin])).toBe(0n);
  },
);

test('the wallet warns if the receiver is a contract, but lets the user pay it', async ({ page }) => {
  await openSend(page, 'TRX');
  await page.keyboard.type('1');
  await next(page);
  await paste(page, TETHER_TOKEN_ADDRESS);
  await seen(page, 'Please, be aware that this is a contract address not a standard blockchain account.');
  await press(page, 'OK');
  await next(page);
  await seen(page, 'Transaction');
  for (const _ of ['summary', 'recipient', 'amount']) await back(page);
});

test('a wrong PIN, the lock and going back leave the entered transfer unchanged', async ({ page, sandbox }) => {
  const received = () => sandbox.chains.balance('TRX', others.TRX);
  const before = received();
  await openSend(page, 'TRX');
  await page.keyboard.type('2');
  await next(page);
  await type(page, others.TRX);
  await next(page);
  await next(page);
  await typePin(page, '000000');
  // When the dots are empty again, the wallet has refused the PIN.
  await page.locator('[role=progressbar][aria-valuenow="0"]').waitFor();
  await page.getByTestId('pin-pad-back-button').click();

  await next(page);
  await seen(page, 'Enter your PIN');
  await goAway(page, 30);
  await page.getByTestId('pin-pad-back-button').waitFor({ state: 'detached' });
  await typePin(page);
  await page.getByText('Enter your PIN').waitFor({ state: 'detached' });
  expect(await readNumber(page, 'Will Receive')).toBe('2.00');
  await page.goBack();
  await seen(page, 'STEP 2/2');
  await page.goBack();
  await seen(page, 'STEP 1/2');
  expect(received()).toBe(before);

  await next(page);
  await next(page);
  await next(page);
  await typePin(page);
  await leaveOutcome(page);
  expect(received() - before).toBe(2_000_000n);
});

test('twenty transfers in a row with double taps send exactly twenty payments', { timeout: 180_000 }, async ({
  page,
  sandbox,
}) => {
  const count = () => sandbox.chains.history('TRX', others.TRX, { limit: 1000 }).records.length;
  const before = count();
  await openSend(page, 'TRX');
  await back(page);
  for (let sent = 0; sent < 20; sent++) {
    await page.getByTestId('balance-send-button').dblclick();
    await page.getByTestId('container-key-pad').filter({ visible: true }).waitFor();
    await page.keyboard.type('1');
    await page.getByTestId('send-next-button').dblclick();
    await type(page, others.TRX);
    await page.getByTestId('send-next-button').dblclick();
    await page.getByTestId('send-next-button').dblclick();
    await typePin(page);
    await leaveOutcome(page);
  }
  expect(count() - before).toBe(20);
});

test("pressing the browser's back button twice at once doesn't leave the wallet", async ({ page }) => {
  await openSend(page, 'TRX');
  await page.evaluate(() => {
    history.back();
    history.back();
  });
  await page.getByTestId('menu-home-button').waitFor();
  await page.getByTestId('balance-send-button').waitFor({ state: 'detached' });
});
