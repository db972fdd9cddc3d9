/*
 * Reads scanned codes and pays invoices against a sandbox that plays the chains' servers: tests
 * fund accounts in it, force failing replies and look up what a receiver got. The tests share one
 * Redux store, and a new wallet with its TRON account selected is set up before each of them.
 * Payment tests follow the order of the screen: `createPayment`, `open`, a wait until loading has
 * ended, then `choosePayer` or `confirm`. They register the function that `open` returns, so that
 * no invoice stays open for the next test.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN } from '@wallet-sdk/coins';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';

vi.stubGlobal('navigator', { onLine: true });
/**
 * The wallet's modules are imported dynamically below, because static imports would be evaluated
 * before the sandbox has started. Without starting coins, a balance is exactly what a test funds.
 */
const sandbox = await startWalletSandbox({ startingCoins: false });
const { typePins } = await import('@/navigation/testing');
const { readCode } = await import('./scannedCode');
const { createPayment, findProblem, payButton } = await import('./paymentFlow');
const { answerDialog, currentDialog } = await import('@/platform/dialogs');
const { createNewWallet } = await import('@/wallet/testing');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { walletSdk } = await import('@/wallet/sdk');
const { ZEL_ADDRESS } = await import('@/config/tokens');
const { store } = await import('@/store/store');
const { setSelectedAsset } = await import('@/store/slices/assetControl');
const { syncBalance } = await import('@/store/slices/accounts');
const { formatInvoiceData, invoiceCode } = await import('@/utils/invoice');

const PIN = '482913';
const SHOP = 'TCc7PhZZ9Por46XLjikvTAuHd9WoZCVqCZ';
const BITCOIN = 'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq';
let own = '';

beforeEach(async () => {
  own = (await createNewWallet(PIN, 'TRX', 'BTC', 'BSC')).TRX;
  await store.dispatch(setSelectedAsset('1', own));
});

/**
 * A valid invoice for 12.5 units of asset 1, the coin of the selected account. The empty currency
 * means that the amount is counted in that coin. Other cases replace single fields of it.
 */
const ASKED = { amount: '12.5', data: '', tokenName: 'Tron', tokenId: '1', address: SHOP, currency: '' };
/**
 * The default balance of 100 is the limit that the amounts below are chosen for: 100 is accepted
 * and 100.000001 is refused.
 */
const read = (text: string, balance: string | null = '100') =>
  readCode(text, {
    family: COIN.TRX,
    address: own,
    asset: store.getState().assetControl.selectedAsset,
    balance,
  });

test.each([
  ['an address', `tron:${SHOP}`, { type: 'address', address: SHOP }],
  ['a page at a port', '{"type":"url","value":"example.com:80/"}', { type: 'url', url: 'https://example.com:80/' }],
  [
    'a request',
    invoiceCode({ ...ASKED, amount: '100.', data: `${'\n'.repeat(600)}Two\n\n lines` }),
    { type: 'invoice', invoice: { description: 'Two lines' } },
  ],
  ['a web page', '{"type":"url","value":"Example.com/Path"}', { type: 'url', url: 'https://Example.com/Path' }],
])('the QR code of %s is read', async (_, text, expected) => {
  expect(await read(text)).toMatchObject(expected);
});

// BigNumber would read `0x10` as 16 and `1e1` as 10, so these amounts have to be refused by their
// notation. `0.0000001` has seven decimals, one more than the coin has. The name `DataError` is
// checked because `ScanPayScreen` shows only the messages of that error to the user.
test.each([
  ['123', 'Data in QR Code invalid'],
  ['null', 'Data in QR Code invalid'],
  ['{"type":"url","value":"javascript:alert(1)"}', 'URL is invalid'],
  ['{"type":"url","value":"ftp://example.com/file"}', 'URL is invalid'],
  ['{"type":"url","value":"intent://example.com#Intent;end"}', 'URL is invalid'],
  [BITCOIN, 'does not belong to the family'],
  [invoiceCode({ ...ASKED, address: BITCOIN }), 'does not belong to the family'],
  [invoiceCode({ ...ASKED, tokenId: '' }), 'Token not valid'],
  [invoiceCode({ ...ASKED, tokenId: '2', tokenName: 'Bitcoin' }), 'Please, chose a Bitcoin account'],
  ...['0', '-1', '', 'NaN', '0x10', '1e1', '1,5', '0.0000001'].map((amount) => [
    invoiceCode({ ...ASKED, amount }),
    'Amount not valid',
  ]),
  [invoiceCode({ ...ASKED, data: 'x'.repeat(501) }), 'Description too long'],
  [invoiceCode({ ...ASKED, amount: '100.000001' }), "doesn't have enough balance"],
])('the QR code %s is refused', async (text, reason) => {
  await expect(read(text as string)).rejects.toMatchObject({
    name: 'DataError',
    message: expect.stringContaining(reason as string),
  });
});

test('an invoice is read even if the balance of the account is unknown', async () => {
  expect(await read(invoiceCode({ ...ASKED, amount: '100.000001' }), null)).toMatchObject({ type: 'invoice' });
});

test('the address of a token contract is converted to lower case', () => {
  const { tokenId } = formatInvoiceData({ ...ASKED, tokenId: '0xdAC17F958D2ee523a2206206994597C13D831ec7' });
  expect(tokenId).toBe('0xdac17f958d2ee523a2206206994597c13d831ec7');
});

// This is a `TypeError` and not a `DataError`, so `ScanPayScreen` logs it and shows its general
// message.
test('an invoice with a field of the wrong type is refused', async () => {
  await expect(read('{"type":"invoice","address":{},"amount":"1"}')).rejects.toThrow(TypeError);
});

test("the QR code of the user's own address is refused", async () => {
  await expect(read(own)).rejects.toThrow('Receiver address is equal');
});

// The columns are the asset, its balance and the amount, the fee, and the expected problem. With a
// balance of 1 and a fee of 0.1, 0.9 is left, which just covers 0.9 but not 0.90000001. A fee of
// 0.6 leaves 0.4, which would cover the amount of 0.1 but is less than the fee, so it is refused.
// For a token, the fee is compared with 0.5 of the coin.
test.each([
  ['coin, all of it but the fee', '3', ['1', '0.9'], '0.1', null],
  ['coin, a little more', '3', ['1', '0.90000001'], '0.1', 'fee'],
  ['coin, at a fee larger than the rest', '3', ['1', '0.1'], '0.6', 'fee'],
  ['coin, at no known fee', '3', ['1', '0.1'], '0', 'fee'],
  ['token, all of it', '0xa', ['1', '1'], '0.5', null],
  ['token, with too little for the fee', '0xa', ['1', '1'], '0.51', 'fee'],
  ['token, more than there is', '0xa', ['1', '1.1'], '0.1', 'amount'],
] as const)('whether the account can pay the invoice: %s', (_, id, [value, amount], fee, problem) => {
  const payment = {
    ...store.getState().qrCodePayment,
    address: '0xAB',
    amount,
    token: { id, family: COIN.ETH, value },
    feeToken: { id: '3', value: id === '3' ? value : '0.5' },
  };
  expect(findProblem(payment, '0xcd', fee)).toBe(problem && `scanPayment.makePayment.error.${problem}`);
  // The addresses differ only in case and still count as equal. The receiver is checked first, so
  // this problem wins even in rows that have another one.
  expect(findProblem(payment, '0xab', fee)).toBe('scanPayment.makePayment.error.receiver');
});

test('the account that pays has its latest balance, and an unknown balance is not called too low', async () => {
  sandbox.chains.fund('TRX', own, 20_000_000n);
  // The failing server leaves the stored balance too low and marked as not updated. Loading still
  // ends without an alert from `load`, so `confirm` has to tell an unknown balance from a low one.
  sandbox.steer('/node/tron', new Reply(503));
  const payment = createPayment({
    invoice: formatInvoiceData(ASKED),
    payer: own,
    onOutcome: vi.fn(),
    onRefused: vi.fn(),
  });
  onTestFinished(payment.open());
  await vi.waitFor(() => expect(payment.get().isLoading).toBe(false));
  payment.confirm();
  const warning = currentDialog();
  if (!warning) throw new Error('The wallet does not warn');
  expect(warning).toMatchObject({ message: 'Could not update. Please check your connection.' });
  answerDialog(warning, 0);

  sandbox.release();
  const loading = payment.choosePayer(own);
  // Checked before awaiting, because `load` sets this before its first pause. The main button is
  // therefore blocked as soon as an account is chosen.
  expect(payment.get().isLoading).toBe(true);
  await loading;
  expect(store.getState().qrCodePayment.token.value).toBe('20');
});

test("if the stored balance is enough, a server that doesn't answer delays the payment by only five seconds", async () => {
  const other = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
  // Both stored balances cover the 12.5 asked for, which is the condition for the time limit. With
  // a lower one, `refresh` would wait for the server without a limit.
  await openAccountsStore().saveAssetBalance(own, '1', { balance: '20' });
  await openAccountsStore().saveAssetBalance(other, '1', { balance: '50' });
  const { TronService } = await import('@/services/chains/TronService');
  // Keeps the unanswered request of each address, so that the test decides when, and in which
  // order, the server answers.
  const answers = new Map<string, (balance: string) => void>();
  const reading = vi.spyOn(TronService.prototype, 'balance').mockImplementation(
    (address) =>
      new Promise((resolve) => {
        answers.set(address, (balance) => resolve({ balance, type: COIN.TRX, freeze: '0' }));
      }),
  );
  onTestFinished(() => reading.mockRestore());
  const payment = createPayment({ invoice: formatInvoiceData(ASKED), onOutcome: vi.fn(), onRefused: vi.fn() });
  onTestFinished(payment.open());
  await vi.waitFor(() => expect(payment.get().isLoading).toBe(false));

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  for (const payer of [own, other]) {
    void payment.choosePayer(payer);
    // Advancing by zero lets pending promises continue without using up any of the five seconds.
    // `load` thus gets as far as waiting for the balance.
    await vi.advanceTimersByTimeAsync(0);
    expect(payment.get(), 'while the balance is being fetched').toMatchObject({
      isLoading: true,
      addressWillPay: payer,
    });
    await vi.advanceTimersByTimeAsync(5_000);
    expect(payment.get()).toMatchObject({ isLoading: false, addressWillPay: payer });
  }
  const answer = async (address: string, balance: string) => {
    answers.get(address)?.(balance);
    await vi.advanceTimersByTimeAsync(0);
    return store.getState().qrCodePayment.token.value;
  };
  // The late answer for the first account must not replace the 50 of the account chosen since. The
  // late answer for the current account is still used, although the payment stopped waiting for
  // it.
  expect(await answer(own, '15'), 'the balance of the account that was chosen before').toBe('50');
  expect(await answer(other, '45')).toBe('45');
});

test('an account that is chosen for an invoice after another one has opened changes nothing', async () => {
  const open = async (asked: typeof ASKED) => {
    const payment = createPayment({ invoice: formatInvoiceData(asked), onOutcome: vi.fn(), onRefused: vi.fn() });
    const close = payment.open();
    await vi.waitFor(() => expect(payment.get().isLoading).toBe(false));
    return { payment, close };
  };
  const { payment, close } = await open(ASKED);
  // Closing comes before the second invoice opens, because it resets the state in the store that
  // both payments use. `choosePayer` on the closed payment then returns before it loads anything,
  // so the asset remains that of the second invoice.
  close();
  onTestFinished((await open({ ...ASKED, tokenName: 'ZEL', tokenId: ZEL_ADDRESS })).close);
  await payment.choosePayer(own);
  expect(store.getState().qrCodePayment.token.id).toBe(ZEL_ADDRESS);
});

test('a token is paid with the decimals that its chain reports, once the balance for the fee is known', async () => {
  const { BSC } = COIN;
  const id = '0x55d398326f99059ff775485246999027b3197955';
  const shop = `0x${'ab'.repeat(20)}`;
  const payer = openAccountsStore().mainAddress(BSC) as string;
  // The stored entry claims 8 decimals, but the token has 18 on the chain. Paying 12.5 with the
  // stored value would send 1,250,000,000 of the smallest units instead of 125 × 10^17.
  const listed = { id, name: 'Tether', abbr: 'USDT', precision: 8, balance: '0' };
  await openAccountsStore().getBalancesController(payer, BSC).save(listed, false);
  sandbox.chains.fund('BSC', payer, 10n ** 18n);
  sandbox.chains.fund('BSC', payer, 20n * 10n ** 18n, id);

  // The balance of the token is fetched first, then that of the coin.
  let requests = 0;
  // Fails only the second request, so the token's balance is known while the coin's is not. Later
  // requests get their normal answer.
  sandbox.steer('/node/bsc/api/v2/address', () => (++requests === 2 ? new Reply(503) : undefined));
  const onOutcome = vi.fn();
  const payment = createPayment({
    invoice: formatInvoiceData({ ...ASKED, tokenName: 'Tether', tokenId: id, address: shop }),
    payer,
    onOutcome,
    onRefused: vi.fn(),
  });
  onTestFinished(payment.open());
  const isReady = () =>
    expect(payButton(store.getState().qrCodePayment, payment.get(), payment.fees.get()).disabled).toBe(false);
  await vi.waitFor(isReady);
  payment.confirm();
  const warning = currentDialog();
  if (!warning) throw new Error('The wallet does not warn');
  expect(warning).toMatchObject({ message: 'Could not update. Please check your connection.' });
  answerDialog(warning, 0);
  // The fee can't be judged without the coin's balance, so the main button goes back to choosing
  // an account. Choosing the same one again fetches both balances.
  expect(payment.get().isConfirmation).toBe(false);

  await payment.choosePayer(payer);
  await vi.waitFor(isReady);
  onTestFinished(typePins(PIN));
  payment.confirm();
  await vi.waitFor(() => expect(onOutcome).toHaveBeenCalledWith(expect.objectContaining({ totalFailed: 0 })));
  expect(sandbox.chains.balance('BSC', shop, id)).toBe(125n * 10n ** 17n);
});

test('the payment is signed as it was shown, and only once', async () => {
  const { BTC } = COIN;
  await store.dispatch(setSelectedAsset(String(BTC)));
  const payer = store.getState().assetControl.currentAddress as string;
  sandbox.chains.fund('BTC', payer, 50_000_000n);
  sandbox.chains.mine();
  await store.dispatch(syncBalance(payer, BTC, String(BTC), { forceUpdate: true }));
  const receiver = (await walletSdk.addAccount(PIN, BTC, 0, { vaultNumber: 1 })).address;
  const given = { ...ASKED, amount: '0.125', tokenId: String(BTC), address: receiver };

  const onOutcome = vi.fn();
  const payment = createPayment({ invoice: formatInvoiceData(given), payer, onOutcome, onRefused: vi.fn() });
  const close = payment.open();
  onTestFinished(close);
  // Waiting for `isLoading` isn't enough, because `load` starts the fee estimate without awaiting
  // it. Until a fee is known, `confirm` would refuse the payment.
  await vi.waitFor(() => expect(payment.fees.get()).toMatchObject({ feeLevels: expect.anything(), loadingFee: false }));
  onTestFinished(typePins(PIN));
  payment.confirm();
  // The second call comes before a PIN has been handled, the third while the payment is being
  // submitted. `submit` checks `isSubmitting` after the PIN, so only one payment is broadcast.
  payment.confirm();
  await vi.waitFor(() => expect(payment.get().isSubmitting).toBe(true));
  payment.confirm();
  await vi.waitFor(() => expect(onOutcome).toHaveBeenCalled());
  expect(onOutcome).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ totalFailed: 0, isUnconfirmed: false }));
  // 0.125 BTC is 12,500,000 satoshis. A single record shows that the receiver was paid once.
  expect(sandbox.chains.history('BTC', receiver).records.map(({ amount }) => amount)).toEqual([12_500_000n]);
  // Closing runs again when the test finishes, so it has to work twice.
  close();
  expect(store.getState().qrCodePayment).toMatchObject({ loading: true, amount: 0, token: {} });
});
