/**
 * Tests for payments, from the home screen to the entry in the history. All tests share one restored wallet. The
 * receivers are the second accounts of the same mnemonic.
 */
import type { Page } from 'playwright-core';
import { expect, onTestFinished } from 'vitest';
import { Reply } from '../sandbox/types';
import { TETHER_TOKEN_ADDRESS, ZEL_ADDRESS } from '../src/config/tokens';
import { formatNumber } from '../src/utils/amounts';
import { ACCOUNT_TYPE, COIN } from '../wallet-sdk/coins';
import { openWallet as openSdk } from '../wallet-sdk/testWallet';
import { holdBeforeCamera } from './camera';
import { saveScreenshot } from './harness';
import {
  closeResult,
  confirmWithPin,
  enterAmount,
  enterWrongPin,
  goAway,
  inGroups,
  openBalance,
  openSend,
  PIN,
  press,
  pressBack,
  pressUntil,
  see,
  shown,
  shownText,
  WORDS,
} from './steps';
import { test } from './wallet';

/**
 * The number of decimals that turns an amount on the screen into the chain's base units. The keys
 * also define the type `Coin` and the list `COINS`, so a new coin is added here.
 */
const DECIMALS = { TRX: 6, BTC: 8, ETH: 18, XRP: 6, BNB: 8 } as const;
type Coin = keyof typeof DECIMALS;
const COINS = Object.keys(DECIMALS) as Coin[];

/**
 * Derives the addresses with the wallet's SDK from the same words that the page restores, so the
 * tests don't depend on what the page shows. Vault 0 gives the user's own accounts, vault 1 the
 * receivers. The key store must exist before accounts are added to it.
 */
async function addressesOf(vaultNumber: number) {
  const sdk = openSdk();
  await sdk.generateKeyStore(PIN, WORDS);
  const addresses = {} as Record<Coin, string>;
  for (const coin of COINS) {
    addresses[coin] = (await sdk.addAccount(PIN, COIN[coin], ACCOUNT_TYPE.MNEMONIC, { vaultNumber })).address;
  }
  return addresses;
}
/**
 * Awaited at the top level, because the tables of `test.for` below read the addresses while the
 * tests are still being defined. Each call opens an SDK of its own, so both can run at once.
 */
const [own, others] = await Promise.all([addressesOf(0), addressesOf(1)]);

const next = (page: Page) => page.getByTestId('send-next-button').click();

/** Enters the amount of a transfer, from the home screen on. */
async function beginTransfer(page: Page, name: string, amount: string) {
  await openBalance(page, name);
  await enterAmount(page, amount);
}

/** Returns the number beside a label of the payment's summary. */
async function readNumber(page: Page, label: string) {
  // Takes the last match of the label and goes up two elements to the row that holds both label
  // and value. The value is the last line of the row's text.
  const row = shownText(page, label).last().locator('xpath=../..');
  const value = (await row.innerText()).split('\n').at(-1) ?? '';
  // Removes units and thousands separators, so '1,234.567891 TRX' becomes '1234.567891'.
  return value.replace(/[^\d.]/g, '');
}

/**
 * Works on digits instead of floating point, so nothing is rounded. '0.01' with 8 decimals becomes
 * '0' + '01000000', which is 1,000,000n. The fraction must not be longer than `decimals`, because
 * `padEnd` doesn't shorten it.
 */
const inBaseUnits = (amount: string, decimals: number) => {
  const [whole = '0', fraction = ''] = amount.split('.');
  return BigInt(whole + fraction.padEnd(decimals, '0'));
};

const type = (page: Page, address: string) => page.getByTestId('send-to-text-input').fill(address);

/**
 * The spaces and the line break around the address imitate a careless copy. The wallet has to
 * remove them, as the payment must still reach the plain address.
 */
async function paste(page: Page, address: string) {
  await page.evaluate((text) => navigator.clipboard.writeText(text), `  ${address}\n`);
  await page.getByTestId('copy-button').click();
}

async function scan(page: Page, text: string) {
  // The code must be in front of the camera before the scanner opens.
  holdBeforeCamera(text);
  await page.getByTestId('qrcode-button').click();
  // Waits until the camera has replaced the address field. Before that, the test could still press "Next".
  await page.locator('input[data-testid=send-to-text-input]').waitFor({ state: 'detached' });
}

interface Payment {
  name: string;
  coin: Coin;
  amount: string;
  /** Enters the receiver, who is given as `code`. */
  enter: typeof type;
  /**
   * The text that is typed, pasted or scanned. It may differ from the plain address, as with the
   * prefix `bitcoin:` or an ETH address in lower case. The checks use the plain address from
   * `others`.
   */
  code: string;
  memo?: string;
  /**
   * The contract of a token. Without it, the balance of the coin itself is compared.
   */
  token?: string;
}

// Each row combines a coin with one way of entering the receiver. The XRP memo 4294967295 is 2^32
// - 1, the largest unsigned number of 32 bits.
test.for<Payment>([
  { name: 'TRX', coin: 'TRX', amount: '1234.567891', enter: type, code: others.TRX },
  { name: 'ZEL', coin: 'TRX', amount: '3', enter: paste, code: others.TRX, token: ZEL_ADDRESS },
  { name: 'BTC', coin: 'BTC', amount: '0.01', enter: scan, code: `bitcoin:${others.BTC}` },
  { name: 'ETH', coin: 'ETH', amount: '0.25', enter: paste, code: others.ETH.toLowerCase() },
  { name: 'XRP', coin: 'XRP', amount: '30', enter: type, code: others.XRP, memo: '4294967295' },
  { name: 'BNB', coin: 'BNB', amount: '0.5', enter: scan, code: others.BNB, memo: 'Rent, March' },
])(
  'a payment in $name arrives, and is in the history',
  async ({ name, coin, amount, enter, code, memo = '', token }, { page, sandbox }) => {
    const received = () => sandbox.chains.balance(coin, others[coin], token);
    const before = received();
    // Closes the explanation that appears a while after a token's balance was opened.
    if (token) await page.addLocatorHandler(page.getByText('Ok, I understand'), (button) => button.click());
    await beginTransfer(page, name, amount);
    await enter(page, code);
    if (memo) await page.getByTestId('send-memo-input').getByRole('textbox').fill(memo);
    await see(page, inGroups(others[coin]));
    await next(page);
    await see(page, 'Transaction');
    await see(page, inGroups(others[coin]));
    // Read from the summary before confirming. Below, it must equal both what arrived on the chain
    // and what was entered, so the display, the chain and the input are all compared.
    const willReceive = inBaseUnits(await readNumber(page, 'Will Receive'), DECIMALS[coin]);
    await next(page);
    await confirmWithPin(page);
    await closeResult(page);

    expect(received() - before).toBe(willReceive);
    expect(willReceive).toBe(inBaseUnits(amount, DECIMALS[coin]));
    // A record without a memo counts as an empty one, which matches the default of `memo` in the
    // rows that don't set it.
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
  await beginTransfer(page, 'TRX', '1');
  await type(page, others.TRX);
  await page.getByTestId('contact-send-toggle').click();
  await page.getByTestId('send-contact-name-input').getByRole('textbox').fill('Ana Lima');
  await next(page);
  // Saving a contact asks for the PIN although nothing is paid yet.
  await confirmWithPin(page);
  await see(page, 'New contact added.');
  await see(page, 'Ana Lima');
  await pressBack(page);

  await next(page);
  await page.getByTestId('address-button').click();
  await page.getByRole('tab', { name: /contacts/i }).click();
  // The wallet derives this handle from the saved name: lower case, with an underscore for the
  // space.
  await page.getByText('@ana_lima').click();
  await next(page);
  await see(page, 'Transaction');
  await see(page, 'Ana Lima');
  // Leaves the unfinished payment one screen at a time, because the next test uses the same wallet
  // and starts from the home screen. The words only tell which screen is left.
  for (const _ of ['summary', 'recipient', 'amount']) await pressBack(page);
});

test("USDT isn't sent while the account can't pay for the energy, and its TRX isn't spent", async ({
  page,
  sandbox,
}) => {
  const received = () => sandbox.chains.balance('TRX', others.TRX, TETHER_TOKEN_ADDRESS);
  const before = received();
  const balance = sandbox.chains.balance('TRX', own.TRX);
  const account = sandbox.chains.tron.accounts.open(own.TRX);
  // Changes the account on the chain directly. 6 TRX is too little for the energy of this
  // transfer, so the wallet must ask for more and keep Next disabled.
  account.balance = 6_000_000n;
  await page.getByRole('textbox').first().fill('USDT');
  // Waits until the search has filtered the list. Before that, 'TRC20' could also match another
  // token, and the wrong balance would be opened.
  await page.getByText('ZEL', { exact: true }).first().waitFor({ state: 'hidden' });
  await beginTransfer(page, 'TRC20', '100');
  await type(page, others.TRX);
  await next(page);
  await see(page, /^You need [\d.]+ more TRX/);
  expect(await page.getByTestId('send-next-button').isDisabled()).toBe(true);
  await saveScreenshot(page, 'send-missing-trx');
  expect(account.balance).toBe(6_000_000n);

  // The old balance is put back first. Then Retry makes the wallet calculate again, and the same
  // transfer can go on without being entered anew.
  account.balance = balance;
  await press(page, 'Retry');
  await next(page);
  await see(page, 'Transaction');
  await next(page);
  await confirmWithPin(page);
  await closeResult(page);
  // 100 USDT with 6 decimals.
  expect(received() - before).toBe(100_000_000n);
});

test('a refused transfer is reported, and moves nothing', async ({ page, sandbox, errors }) => {
  const before = sandbox.chains.balance('BTC', own.BTC);
  sandbox.steer('POST /node/btc/api/v2/sendtx', new Reply(400, { error: 'no' }));
  await beginTransfer(page, 'BTC', '0.1');
  await type(page, others.BTC);
  await next(page);
  await next(page);
  await confirmWithPin(page);
  await see(page, 'Nothing was sent. You can try again.');
  await closeResult(page, 'OPS! FAILED');
  sandbox.release();
  expect(sandbox.chains.balance('BTC', own.BTC)).toBe(before);
  // The refused request must be the first error. `splice(0)` takes all errors out of the list.
  expect(errors.splice(0)[0]).toBe(`400 POST ${sandbox.url}/node/btc/api/v2/sendtx/`);
});

/** Divides the delays of the page's timeouts by `factor`. A factor of 1 restores the normal delays. */
const setSpeed = (page: Page, factor: number) =>
  page.evaluate((times) => {
    const view = window as unknown as { ownTimeout?: typeof setTimeout };
    // Keeps the original function on the first call only. Later calls divide the normal delays,
    // not the ones already shortened, so a factor of 1 after a factor of 5 really gives the normal
    // speed.
    view.ownTimeout ??= window.setTimeout;
    const { ownTimeout } = view;
    // With a factor of 5, a delay of 5000 ms becomes 1000 ms. Timeouts that were started before
    // the call keep their delay.
    const quick = (run: () => void, delay = 0) => ownTimeout(run, delay / times);
    window.setTimeout = quick as typeof setTimeout;
  }, factor);

test('a payment whose reply is lost is shown as unconfirmed, then as confirmed, and is paid once', async ({
  page,
  sandbox,
  errors,
}) => {
  const payments = () => sandbox.chains.history('BTC', others.BTC, { limit: 1000 }).records.length;
  const before = sandbox.chains.balance('BTC', others.BTC);
  const paid = payments();
  await beginTransfer(page, 'BTC', '0.01');
  await type(page, others.BTC);
  await next(page);
  await see(page, 'Transaction');
  // The node accepts the payment, but the wallet gets no reply and can't look up the transaction either. So the wallet
  // doesn't know whether the payment was sent.
  const routes = ['POST /node/btc/api/v2/sendtx', 'GET /node/btc/api/v2/tx/', '/wallet/transactions/BTC'];
  for (const route of routes) sandbox.steer(route, 'cut');
  // Registered before the speed is changed, so that the shared page gets its normal delays back
  // even if the test fails halfway.
  onTestFinished(() => setSpeed(page, 1));
  await setSpeed(page, 5);
  await next(page);
  await confirmWithPin(page);
  await see(page, 'NOT CONFIRMED YET');
  // The message must go away by itself; nothing is pressed here.
  await page.getByText('NOT CONFIRMED YET').waitFor({ state: 'detached' });
  const row = page.getByTestId('balance-transaction-list-item-0').first();
  await row.getByText('Unconfirmed').waitFor();

  // The wallet repeats its requests automatically until it gets a reply.
  sandbox.release();
  sandbox.chains.mine();
  // `exact` is necessary, because a text search otherwise ignores case and accepts parts of words,
  // so "Unconfirmed" would match too.
  await row.getByText('Confirmed', { exact: true }).waitFor();
  // 0.01 BTC is 1,000,000 base units. Together with the count of records below, this shows that
  // the repeated requests didn't pay a second time.
  expect(sandbox.chains.balance('BTC', others.BTC) - before).toBe(1_000_000n);
  expect(payments() - paid).toBe(1);
  // The cut connections must have caused errors. An empty list would mean that the wallet never
  // ran into them.
  expect(errors.splice(0).length).toBeGreaterThan(0);
});

// The keys of `fee` are the endings of the test ids of the input fields, such as
// `custom-fee-satsPerByte`.
test.for<{ coin: Coin; to: string; fee: Record<string, string> }>([
  // This address has another type than the user's own, which changes the size of the transaction and so its fee.
  { coin: 'BTC', to: '1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2', fee: { satsPerByte: '23' } },
  { coin: 'ETH', to: others.ETH, fee: { gasPrice: '17', gasLimit: '21000' } },
])(
  '$coin: the whole balance is sent with a fee that the user has entered',
  async ({ coin, to, fee }, { page, sandbox }) => {
    // Puts payments of earlier tests into a block before the balances are compared.
    sandbox.chains.mine();
    const before = sandbox.chains.balance(coin, to);
    await openBalance(page, coin);
    await openSend(page);
    await shown(page, '100-percentage-button').click();
    await next(page);
    await type(page, to);
    await page.getByTestId('fee-selector-4').click();
    for (const [name, value] of Object.entries(fee)) {
      await page.getByTestId(`custom-fee-${name}`).getByRole('textbox').fill(value);
    }
    // Presses Next right after typing. The wallet must use the fee in the fields, not an earlier estimate.
    await next(page);
    await see(page, 'The available total will be send subtracting the fee');
    const willReceive = await readNumber(page, 'Will Receive');
    const networkFee = await readNumber(page, 'Network Fee');
    await next(page);
    await confirmWithPin(page);
    await closeResult(page);
    expect(sandbox.chains.balance(coin, to) - before).toBe(inBaseUnits(willReceive, DECIMALS[coin]));
    expect(sandbox.chains.history(coin, to).records[0]?.fee).toBe(inBaseUnits(networkFee, DECIMALS[coin]));
    // The amount and the fee together must use up the balance to the last unit. The shared wallet
    // has no BTC or ETH left afterwards; the tests below pay with TRX.
    expect(sandbox.chains.balance(coin, own[coin])).toBe(0n);
  },
);

test('the wallet warns if the receiver is a contract, but lets the user pay it', async ({ page }) => {
  await beginTransfer(page, 'TRX', '1');
  await paste(page, TETHER_TOKEN_ADDRESS);
  await see(page, 'Please, be aware that this is a contract address not a standard blockchain account.');
  await press(page, 'OK');
  await next(page);
  await see(page, 'Transaction');
  for (const _ of ['summary', 'recipient', 'amount']) await pressBack(page);
});

test('a wrong PIN, the lock and going back leave the entered transfer unchanged', async ({ page, sandbox }) => {
  const received = () => sandbox.chains.balance('TRX', others.TRX);
  const before = received();
  await beginTransfer(page, 'TRX', '2');
  await type(page, others.TRX);
  await next(page);
  await next(page);
  await enterWrongPin(page);
  await page.getByTestId('pin-pad-back-button').click();

  await next(page);
  await see(page, 'Enter your PIN');
  await goAway(page, 30);
  // The PIN pad of the payment can be closed with a back button, but the lock screen that replaces
  // it has none. Waiting for the button to vanish makes sure that the next PIN unlocks the wallet
  // and doesn't confirm the payment.
  await page.getByTestId('pin-pad-back-button').waitFor({ state: 'detached' });
  await confirmWithPin(page);
  await page.getByText('Enter your PIN').waitFor({ state: 'detached' });
  expect(await readNumber(page, 'Will Receive')).toBe('2.00');
  await page.goBack();
  await see(page, 'STEP 2/2');
  await page.goBack();
  await see(page, 'STEP 1/2');
  // The wrong PIN and the unlocking must not have sent anything.
  expect(received()).toBe(before);

  // Passes the amount, the receiver and the summary without entering anything again, so the 2 TRX
  // that arrive prove that the input was kept.
  await next(page);
  await next(page);
  await next(page);
  await confirmWithPin(page);
  await closeResult(page);
  expect(received() - before).toBe(2_000_000n);
});

test('twenty transfers in a row with double taps send exactly twenty payments', { timeout: 180_000 }, async ({
  page,
  sandbox,
}) => {
  const count = () => sandbox.chains.history('TRX', others.TRX, { limit: 1000 }).records.length;
  const before = count();
  await openBalance(page, 'TRX');
  for (let sent = 0; sent < 20; sent++) {
    await page.getByTestId('balance-send-button').dblclick();
    // The amount is typed on the keyboard and not into a field, so the keys would be lost if the
    // key pad weren't there yet.
    await shown(page, 'container-key-pad').waitFor();
    await page.keyboard.type('1');
    await page.getByTestId('send-next-button').dblclick();
    await type(page, others.TRX);
    await page.getByTestId('send-next-button').dblclick();
    await page.getByTestId('send-next-button').dblclick();
    await confirmWithPin(page);
    await closeResult(page);
  }
  // More than 20 would mean that a double tap paid twice, fewer that a payment got lost.
  expect(count() - before).toBe(20);
});

test("pressing the browser's back button twice at once doesn't leave the wallet", async ({ page }) => {
  await openBalance(page, 'TRX');
  await openSend(page);
  // Both steps run in one call inside the page, so the wallet has no time to react to the first
  // before the second.
  await page.evaluate(() => {
    history.back();
    history.back();
  });
  await page.getByTestId('menu-home-button').waitFor();
  await page.getByTestId('balance-send-button').waitFor({ state: 'detached' });
});
