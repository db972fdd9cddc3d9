/*
 * Runs `checkOffer`, `runSwap` and `warnIfAlreadyRunning` against a sandbox that plays the
 * exchange and the chains. A test typically creates a funded account with `openOffer`, steers how
 * the exchange replies, runs the swap, and then compares three things: the outcome, what arrived
 * at the exchange's address, and the records in the transaction store. Outcomes that are "unknown"
 * are sent again through their `retry`, which must never pay twice. All tests share one sandbox
 * and its stores, so amounts are measured as differences or on accounts created for the test.
 */
import type { Fault } from '@sandbox/steering';
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { ZEL_ADDRESS } from '@/config/tokens';
import type { KeyPair, KeyPairPrice } from '@/services/api/ApiClient';
import { withFastTimers } from '@/services/testing';
import type { Offer } from './swapRun';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
/**
 * These modules are imported dynamically because static imports are evaluated before any statement
 * of this module, so they would load before `navigator` is stubbed and the sandbox is running. A
 * new import of wallet or store code belongs here, unless it is only a type.
 */
const { checkOffer, runSwap } = await import('./swapRun');
const { warnIfAlreadyRunning } = await import('./runningSwap');
const { currentDialog } = await import('@/platform/dialogs');
const { transactionStore } = await import('@/store/transactionStore');
const { TransactionType } = await import('@/services/chains/types');
const { statusStore } = await import('@/wallet/status/statusStore');
const { getSecretsController } = await import('@/wallet/secretsController');
const { walletSdk } = await import('@/wallet/sdk');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { store } = await import('@/store/store');
const { calcNetworkFee } = await import('@/store/slices/swap');

const asset = (family: CoinId, abbr: string) => ({
  assetId: String(family),
  name: abbr,
  abbr,
  icon: '',
  precision: 6,
  family,
});
/**
 * Fits `PRICE` exactly: 500 TRX at a rate of 2 give the 1000 XRP shown, and 500 lies between the
 * limits 10 and 900. So `checkOffer` accepts it unless a test changes the price or the pair.
 */
const OFFER: Offer = {
  youPay: { available: '1000', amount: '500', selectedAsset: asset(COIN.TRX, 'TRX') },
  youGet: { available: '0', amount: '1000', selectedAsset: asset(COIN.XRP, 'XRP') },
  sender: 'T',
  receiver: 'r',
  memo: '',
  priority: 3,
  networkFee: '0',
  zelFee: null,
};
const PRICE = { direction: 'SELL', priceWithSpread: 2, minAmount: 10, maxAmount: 900, providerTiers: [] };
const PAIR = {
  baseTokenId: 'TRX',
  baseFamily: 'TRX',
  base: 'TRX',
  basePrecision: 6,
  quoteTokenId: 'XRP',
  quoteFamily: 'XRP',
  quote: 'XRP',
  quotePrecision: 6,
  isActive: true,
};

/**
 * Makes the exchange offer this pair at this price. Changes a single response, because the same URL returns the list of
 * pairs and the prices.
 */
const offered = (price: Partial<KeyPairPrice>, pair: Partial<KeyPair> = {}) =>
  sandbox.steer('/swap-prices', new Reply(200, [{ ...PAIR, ...pair, ...PRICE, ...price }]));

// Each case breaks one condition of `checkOffer`. At a rate of 1.9, 500 TRX give 950 XRP, less
// than the 990 that the tolerance of 1 % allows. The limits miss the 500 TRX by just 1 on either
// side.
test.each([
  ['a price that fell', { priceWithSpread: 1.9 }, {}, 'The rate has changed'],
  ['a higher minimum', { minAmount: 501 }, {}, 'Minimum value is 501 TRX'],
  ['a lower maximum', { maxAmount: 499 }, {}, 'Max amount permitted: 499 TRX'],
  ['a pair that is off', {}, { isActive: false }, "TRX can't be swapped to XRP"],
])('%s stops a confirmed swap', async (_, price, pair, message) => {
  offered(price, pair);
  await expect(checkOffer(OFFER)).rejects.toThrow(message);
});

// At 1.99, 500 TRX give 995 XRP, which is still at least 1000 × 0.99 = 990.
test('a price that fell by less than 1 % does not stop a confirmed swap', async () => {
  offered({ priceWithSpread: 1.99 });
  await expect(checkOffer(OFFER)).resolves.toBeUndefined();
});

// --- Swaps on the sandbox's chains ---

const PIN = '482913';
const EXCHANGE = 'POST /graphql/swap';
const BITCOIN = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';
const { chains } = sandbox;
type Coin = 'TRX' | 'BTC' | 'ETH' | 'BSC' | 'BCH';
/**
 * `amount` is in whole coins, as the user types it. `precision` is the number of decimals between
 * that and the chain's smallest unit, in which `chains` counts.
 */
const AMOUNTS: Record<Coin, { amount: string; precision: number }> = {
  TRX: { amount: '700', precision: 6 },
  BTC: { amount: '0.01', precision: 8 },
  ETH: { amount: '0.5', precision: 18 },
  BSC: { amount: '2', precision: 18 },
  BCH: { amount: '0.5', precision: 8 },
};

// `depositAddress` throws if there is no valid exchange address for a chain, so the addresses must
// be set before the first swap is signed.
beforeAll(() => statusStore.setSwapDepositAddress());
beforeEach(async () => {
  await (await getSecretsController()).generate(PIN);
});

/** Creates an account with coins and an offer to swap them: BTC for TRX, all others for BTC. */
async function openOffer(coin: Coin) {
  const family = COIN[coin];
  // The number of existing accounts serves as the next vault number, so a second call for the same
  // coin within a test gets an account of its own, without the first one's pending deposit.
  const vaultNumber = (await walletSdk.listAccounts(PIN, family)).length;
  const { address: sender } = await walletSdk.addAccount(PIN, family, 0, { vaultNumber });
  const { amount, precision } = AMOUNTS[coin];
  // 10^(precision + 4) smallest units are 10,000 coins, the same as `available` in the offer. For
  // TRX, with 6 decimals, that is 10^10.
  chains.fund(coin, sender, 10n ** BigInt(precision + 4));
  chains.mine();
  const selectedAsset = { ...asset(family, coin === 'BSC' ? 'BNB' : coin), precision };
  const to = coin === 'BTC' ? asset(COIN.TRX, 'TRX') : asset(COIN.BTC, 'BTC');
  const offer: Offer = {
    youPay: { available: '10000', amount, selectedAsset },
    youGet: { available: '0', amount: '0', selectedAsset: to },
    sender,
    receiver: coin === 'BTC' ? 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE' : BITCOIN,
    memo: '',
    priority: 3,
    networkFee: '0.00021',
    zelFee: null,
    feeLevels: { low: 10, standard: 10, high: 10, renderPrecision: 0 },
  };
  const { address: exchange = '' } = statusStore.getSwapDepositAddressByNetwork(family);
  // The exchange's address is the same for all offers on a chain and keeps what earlier swaps
  // paid, so `paid` subtracts this starting balance. A rise of 700,000,000 units of TRX then reads
  // as "700".
  const before = chains.balance(coin, exchange);
  return {
    offer,
    paid: () => new BigNumber(String(chains.balance(coin, exchange) - before)).shiftedBy(-precision).toFixed(),
    // Lists the broadcast ID of each swap recorded for this sender. An empty ID belongs to a swap
    // that the exchange hasn't confirmed, because `describe` in `runSwap` uses '' until it is
    // given one.
    records: () =>
      transactionStore
        .findBy('fromAddress == $0 AND family == $1', sender, family)
        .records.map(({ swap }) => swap?.broadcastId),
    /** Tries to send another transfer from the same account. */
    sendMore: () =>
      walletSdk.send({
        from: sender,
        to: exchange,
        amount: '100000',
        coin: family,
        jsonOptions: { satsPerBytes: 10, gasPrice: '9000000000', gasLimit: '21000' },
      }),
  };
}

/**
 * Looks into the body because the URL alone doesn't tell which GraphQL operation was requested.
 */
const orders = () => sandbox.requests(EXCHANGE).filter(({ body }) => JSON.stringify(body).includes('runSwap')).length;

test.each(Object.keys(AMOUNTS) as Coin[])(
  '%s is paid once, however often the swap is sent to the exchange',
  async (coin) => {
    const { offer, paid, records, sendMore } = await openOffer(coin);
    sandbox.steer(EXCHANGE, 'hang');
    const told = orders();
    // The hanging request gets no answer, so `runSwap` returns only after it gives up waiting.
    // Fast timers shorten that wait.
    const first = await withFastTimers(() => runSwap(PIN, offer));
    expect(first.outcome).toBe('unknown');
    // A single request shows that `runSwap` doesn't repeat an unanswered order by itself. Only
    // `retry` sends it again.
    expect(orders() - told).toBe(1);
    expect(paid()).toBe('0');
    expect(records()).toEqual(['']);
    // The deposit may still be broadcast, so the wallet refuses another transfer: it could use the same nonce or UTXOs
    // as the deposit.
    expect(await sendMore()).toMatchObject({ success: false, code: 2 });

    sandbox.steer(EXCHANGE, 'cut');
    // `retry` can be read only once the outcome is narrowed to "unknown". With any other outcome
    // the result is undefined, and the expectations below fail instead of being skipped.
    const second = first.outcome === 'unknown' ? await first.retry?.() : undefined;
    sandbox.steer(EXCHANGE, new Reply(400));
    const third = second?.outcome === 'unknown' ? await second.retry?.() : undefined;
    expect(second?.outcome).toBe('unknown');
    // The same status 400 counts as a refusal when it answers a first attempt, as the next test
    // shows. Here two attempts went unanswered before it, and the outcome must stay unknown.
    expect(third?.outcome).toBe('unknown');
    expect(records()).toEqual(['']);

    sandbox.release();
    const last = third?.outcome === 'unknown' ? await third.retry?.() : undefined;
    expect(last?.outcome).toBe('taken');
    expect(paid()).toBe(AMOUNTS[coin].amount);
    // The record made by the first attempt gets the exchange's ID. A second entry in this list
    // would mean that sending again had recorded the swap twice.
    expect(records()).toEqual([expect.stringContaining('swap-')]);
    expect(await sendMore()).toMatchObject({ success: true });
  },
);

const NO = new Reply(200, { errors: [{ message: 'Not today' }], data: { runSwap: null } });

// A plain reply takes the place of the exchange's work, so nothing is paid. With `after`, the
// exchange first does its work and only its reply is replaced, so the 700 TRX have moved although
// the answer looks like a failure.
test.each<[string, Fault, outcome: string, paid: string]>([
  ['replies with status 400', new Reply(400), 'refused', '0'],
  ['replies with an error message', NO, 'refused', '0'],
  ['broadcasts the deposit, but replies with an error message', { after: NO }, 'unknown', '700'],
  ['broadcasts the deposit, but replies with status 400', { after: new Reply(400) }, 'unknown', '700'],
  ['broadcasts the deposit, but replies without a result', { after: new Reply(200, { data: {} }) }, 'unknown', '700'],
])(
  "a swap counts as refused only if the exchange didn't broadcast the deposit: an exchange that %s",
  async (_, fault, outcome, amount) => {
    const { offer, paid, records } = await openOffer('TRX');
    sandbox.steer(EXCHANGE, fault);
    expect((await runSwap(PIN, offer)).outcome).toBe(outcome);
    expect(paid()).toBe(amount);
    // A refused swap must leave no record, while an unknown one must stay in the history without
    // an ID.
    expect(records()).toEqual(outcome === 'refused' ? [] : ['']);
  },
);

test('if the exchange broadcast its fee but not the deposit, both can be sent again and are paid once', async () => {
  const { address: from } = await walletSdk.addAccount(PIN, COIN.TRX, 0, { vaultNumber: 30 });
  chains.fund('TRX', from, 100_000_000n);
  chains.fund('TRX', from, 5_000_000n, ZEL_ADDRESS);
  const { offer, paid } = await openOffer('BTC');
  // Taken before the spy replaces it. Calling `chains.submit` inside the mock would call the mock
  // again, without end.
  const { submit } = chains;
  const refuse = vi.spyOn(chains, 'submit').mockImplementation((coin, ...transfer) => {
    if (coin === 'BTC') throw new Error('Not now');
    return submit(coin, ...transfer);
  });
  // Restores `submit` even if `runSwap` throws before the call below is reached. Otherwise BTC
  // transfers would keep failing in later tests.
  onTestFinished(() => refuse.mockRestore());
  const first = await runSwap(PIN, { ...offer, zelFee: { amount: '2', from } });
  refuse.mockRestore();
  expect(first.outcome).toBe('unknown');
  expect(paid()).toBe('0');
  expect(chains.balance('TRX', from, ZEL_ADDRESS)).toBe(3_000_000n);
  const second = first.outcome === 'unknown' ? await first.retry?.() : undefined;
  expect(second?.outcome).toBe('taken');
  expect(paid()).toBe(AMOUNTS.BTC.amount);
  // 5 ZEL minus the fee of 2 leave 3, both after the first attempt and after the second. A fee
  // paid twice would leave 1.
  expect(chains.balance('TRX', from, ZEL_ADDRESS)).toBe(3_000_000n);
});

const USDT = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';

// `held` is the sender's TRX at the start. In both cases it covers the amount itself or needs none
// for it, but is too little once the network fees of both transfers are added.
test.each([
  ['USDT', USDT, '100', '13.6'],
  ['TRX', '1', '700', '700.5'],
])('on TRON, %s and the fee in ZEL are either both paid or both not', async (abbr, assetId, amount, held) => {
  const { address: sender } = await walletSdk.addAccount(PIN, COIN.TRX, 0, { vaultNumber: 0 });
  const { address: exchange = '' } = statusStore.getSwapDepositAddressByNetwork(COIN.TRX);
  chains.fund('TRX', exchange, 1n);
  chains.fund('TRX', sender, BigInt(Number(held) * 1e6));
  chains.fund('TRX', sender, 100_000_000n, USDT);
  chains.fund('TRX', sender, 50_000_000n, ZEL_ADDRESS);
  const all = () => ({
    trx: chains.balance('TRX', sender),
    usdt: chains.balance('TRX', sender, USDT),
    zel: chains.balance('TRX', sender, ZEL_ADDRESS),
  });
  const before = all();

  openAccountsStore().currentAddress = sender;
  const youPay = { available: held, amount, selectedAsset: { ...asset(COIN.TRX, abbr), assetId } };
  const offer: Offer = {
    youPay,
    youGet: { available: '0', amount: '0', selectedAsset: asset(COIN.BTC, 'BTC') },
    memo: '',
    sender,
    receiver: BITCOIN,
    priority: 3,
    networkFee: '0',
    zelFee: { amount: '35', from: sender },
  };
  // The missing TRX must already be reported by the fee estimate, before the user enters the PIN.
  const estimate = async () => {
    await store.dispatch(calcNetworkFee(youPay, 3, offer.zelFee));
    // Gives the message if the estimate failed, and otherwise `false`, the value of
    // `errorCalcFee`. That is why the second estimate is compared with `false`.
    return store.getState().swap.errorCalcFee && store.getState().swap.errorCalcFeeMessage;
  };
  const told = await estimate();
  expect(told).toMatch(/^You need [\d.]+ more TRX/);
  await expect(runSwap(PIN, offer)).rejects.toThrow(told as string);
  // The fee and the payment come from the same account here, so `toDeposit` attaches the fee as
  // `first`. When TRX is missing, neither may leave the account, not even the ZEL that it could
  // afford.
  expect(all()).toEqual(before);

  const missing = /[\d.]+/.exec(told as string)?.[0];
  // Adds exactly the amount named in the message, so the test also proves that this number is
  // sufficient. Rounding is needed because `BigInt` throws on a fraction, which multiplying a
  // parsed decimal can leave.
  chains.fund('TRX', sender, BigInt(Math.round(Number(missing) * 1e6)));
  expect(await estimate()).toBe(false);
  expect((await runSwap(PIN, offer)).outcome).toBe('taken');
  // The fee of 35 ZEL leaves 15 of 50. USDT drops to 0 only if it was the asset paid. TRX isn't
  // compared, since its remainder depends on the network fees.
  expect(all()).toMatchObject({ usdt: abbr === 'USDT' ? 0n : 100_000_000n, zel: 15_000_000n });
});

test('a refusal counts only after the network has confirmed that it does not have the deposit', async () => {
  const { offer, paid, records } = await openOffer('BTC');
  sandbox.steer(EXCHANGE, { after: new Reply(400) }, 1);
  sandbox.steer('GET /node/btc/api/v2/tx/', 'cut');
  // The exchange says no, but has broadcast the deposit, and the lookup on the network is cut.
  // Trusting the reply alone would report a paid swap as refused.
  expect((await runSwap(PIN, offer)).outcome).toBe('unknown');
  expect(paid()).toBe(AMOUNTS.BTC.amount);

  const other = await openOffer('BTC');
  sandbox.steer(EXCHANGE, new Reply(400));
  const first = await runSwap(PIN, other.offer);
  // Only the lookup works again; the exchange still replies with 400. The retry can now establish
  // that the deposit isn't on the network, so the outcome becomes "refused" and the record is
  // removed.
  sandbox.release('GET /node/btc/api/v2/tx/');
  const second = first.outcome === 'unknown' ? await first.retry?.() : undefined;
  expect(first.outcome).toBe('unknown');
  expect(second?.outcome).toBe('refused');
  expect(other.paid()).toBe('0');
  expect(other.records()).toEqual([]);
  expect(records()).toEqual(['']);
});

test('the wallet asks before the same swap is started again while the first may still be running', async () => {
  const { offer } = await openOffer('TRX');
  const goOn = vi.fn();
  warnIfAlreadyRunning(offer, goOn);
  expect(goOn).toHaveBeenCalledTimes(1);
  expect(currentDialog()).toBeNull();

  sandbox.steer(EXCHANGE, 'cut');
  await runSwap(PIN, offer);
  // Same sender and amount, but ETH instead of BTC is received, so this counts as a different swap
  // and continues without a question.
  warnIfAlreadyRunning({ ...offer, youGet: { ...offer.youGet, selectedAsset: asset(COIN.ETH, 'ETH') } }, goOn);
  expect(goOn).toHaveBeenCalledTimes(2);
  expect(currentDialog()).toBeNull();
  warnIfAlreadyRunning(offer, goOn);
  expect(currentDialog()).toMatchObject({
    message: expect.stringContaining('A swap of 700 TRX to BTC may still go through'),
  });
  expect(goOn).toHaveBeenCalledTimes(2);
});

test('the wallet also asks if the history lists the running swap with another form of the sender address', async () => {
  const { offer } = await openOffer('BCH');
  await runSwap(PIN, offer);
  await transactionStore.fetchTransactions(COIN.BCH, offer.sender, null, 1);
  const [listed] = transactionStore.findBy('family == $0 AND type == $1', COIN.BCH, TransactionType.SWAP).records;
  // The fetched history writes the address with the prefix "bitcoincash:", while the offer has it
  // without. Comparing the two as plain text would miss the running swap.
  expect(listed?.fromAddress).toBe(`bitcoincash:${offer.sender}`);
  const goOn = vi.fn();
  warnIfAlreadyRunning(offer, goOn);
  expect(goOn).not.toHaveBeenCalled();
});
