/*
 * Runs the services of all chains except TRON's through the `ChainService` constructor, with the
 * wallet SDK and the status store replaced by spies. Most tests are tables: a row gives the input,
 * what the SDK answers and the expected result. `transfer` and `record` build complete inputs from
 * a few differing fields, and `costs` and `refused` build the SDK's answers. Many expected numbers
 * follow from the defaults in `transfer` and from the fee levels that are stored before each test,
 * so a change to either shifts results throughout the tables.
 */
import { COIN, type CoinId } from '@wallet-sdk/coins';
import type { NetworkAccount, SdkBuild } from '@wallet-sdk/types';
import { beforeEach, expect, test, vi } from 'vitest';
import { FEES_PRIORITY } from '@/config/constants';
import { openAccountsStore } from '@/wallet/accountsStore';
import { walletSdk } from '@/wallet/sdk';
import { statusStore } from '@/wallet/status/statusStore';
import { ChainService } from './ChainService';
import { readTransaction } from './history';
import type { SendParams, Transaction } from './types';

const { LOW, STANDARD, HIGH, CUSTOM } = FEES_PRIORITY;
/**
 * TRON is left out because it supports staking, so the tests over `OTHERS` that expect null from
 * staking operations wouldn't hold for it.
 */
const { TRX: _, ...OTHERS } = COIN;

// Restoring comes first, so that a fee or an SDK answer set by one test can't leak into the next.
// The two defaults are then installed again, and a test can still override them.
beforeEach(() => {
  vi.restoreAllMocks();
  // The refresh does nothing, so the stored fee stays what `getEstimatedNetworkFee` returns.
  vi.spyOn(statusStore, 'setEstimatedNetworkFee').mockResolvedValue();
  // The three levels differ so that a result reveals which one was used: for BTC, STANDARD leads
  // to 2 satoshis per byte and HIGH to 3.
  vi.spyOn(statusStore, 'getEstimatedNetworkFee').mockReturnValue({ low: 1, standard: 2, high: 3, renderPrecision: 0 });
});

/**
 * By default this sends the whole balance, 1 of 1, of the coin itself with a shown fee of 0.001.
 * `token` is merged last, so a `token` inside `more` would be lost. Pass token fields as the
 * second argument.
 */
const transfer = (family: CoinId, token: Partial<SendParams['token']>, more: Partial<SendParams> = {}): SendParams => ({
  from: 'sender',
  to: 'receiver',
  estimatedFee: '0.001',
  ...more,
  token: { id: String(family), name: '', abbr: '', precision: 8, amount: '1', value: '1', ...token },
});

/**
 * The cast lets a row give only the fields that matter to it.
 */
const answer = (build: Partial<SdkBuild>) => build as SdkBuild;
const refused = (build: Partial<SdkBuild>) => answer({ success: false, ...build });
/**
 * The fee is in base units: "226" becomes 0.00000226 BTC.
 */
const costs = (fees: string) => answer({ success: true, specific: { fees } });

// --- Balances ---

const shows = (balance: string, unconfirmedBalance: string, reservedBalance?: string) => ({
  balance,
  unconfirmedBalance,
  reservedBalance,
});

// A negative unconfirmed amount lowers the balance (1 - 0.2 = 0.8 BCH), but a positive one isn't
// added, so the balance stays 1. XRP subtracts the reserve instead: 25 - 20 = 5, with 20 shown as
// reserved.
test.each<[CoinId, assetId: string, Partial<NetworkAccount>, expected: ReturnType<typeof shows>]>([
  [COIN.BCH, '18', { balance: '100000000', unconfirmedBalance: '-20000000' }, shows('0.8', '-0.2')],
  [COIN.BCH, '18', { balance: '100000000', unconfirmedBalance: '20000000' }, shows('1', '0.2')],
  [COIN.LTC, '5', { balance: '100000', unconfirmedBalance: '5000' }, shows('0.001', '0.00005')],
  [COIN.LTC, '5', { balance: '100000', unconfirmedBalance: '-5000' }, shows('0.00095', '-0.00005')],
  [COIN.BNB, '17', { balance: '100000000', unconfirmedBalance: '-1000000' }, shows('0.99', '-0.01')],
  [COIN.BNB, 'AVA-645', { tokens: { 'AVA-645': { id: 'AVA-645', balance: '250' } }, decimals: 2 }, shows('2.5', '0')],
  [COIN.BNB, 'NONE-1', { tokens: {}, decimals: 2 }, shows('0', '0')],
  [COIN.XRP, '4', { balance: '25000000', specific: { reserve_balance: '20000000' } }, shows('5', '-1', '20')],
  [COIN.XRP, '4', { balance: '25000000' }, shows('25', '-1', '0')],
  // An account that isn't active yet holds less than the reserve. Its balance is 0, not negative.
  [COIN.XRP, '4', { balance: '0', specific: { reserve_balance: '20000000' } }, shows('0', '-1', '0')],
])('the balance of coin %i, asset %s, for the account %o is %o', async (family, assetId, account, expected) => {
  // The unconfirmed amount is deliberately not 0 by default. It proves that XRP shows it without
  // subtracting it (25 stays 25), and that tokens on BNB report "0" whatever the account says.
  const read = { balance: '0', unconfirmedBalance: '-1000000', unconfirmedTxs: 0, tokens: {}, decimals: 8, ...account };
  vi.spyOn(walletSdk, 'getNetworkAccount').mockResolvedValue(read);
  const { balance, unconfirmedBalance, reservedBalance } = await new ChainService(family).balance('address', assetId);
  // Only these three fields are compared. `reservedBalance` is undefined for coins other than XRP,
  // which `toEqual` treats like a missing field.
  expect({ balance, unconfirmedBalance, reservedBalance }).toEqual(expected);
});

// --- Fees ---

const rate = (satsPerByte: string) => ({ customFee: { satsPerByte: { value: satsPerByte } } });

// `answers` holds the SDK's replies in order, and its length is also the number of requests
// allowed. An empty list therefore means that the input must be rejected before the SDK is asked.
// Two answers mean a second attempt after a refusal with `sendAll`: it gives a fee if the amount
// is the whole balance (0.5 of 0.5), but an error about pending transactions if it is less (0.3 of
// 0.5).
test.each<[string, CoinId, SendParams, answers: SdkBuild[], expected: unknown]>([
  ['a custom fee rate', COIN.BTC, transfer(COIN.BTC, {}, rate('9')), [costs('226')], '0.00000226'],
  ['a fee rate of 0', COIN.BTC, transfer(COIN.BTC, {}, rate('0')), [], 'error@calcFee'],
  ['no receiver', COIN.BTC, transfer(COIN.BTC, {}, { ...rate('9'), to: '' }), [], 'error@calcFee'],
  [
    'the whole balance',
    COIN.DASH,
    transfer(COIN.DASH, { amount: '0.5', value: '0.5' }, rate('9')),
    [refused({ sendAll: true }), costs('10000')],
    '0.0001',
  ],
  [
    'a balance that is only partly confirmed',
    COIN.DASH,
    transfer(COIN.DASH, { amount: '0.3', value: '0.5' }, rate('9')),
    [refused({ sendAll: true }), costs('10000')],
    'error@pendingtransactions',
  ],
  ['too little for the fee', COIN.BCH, transfer(COIN.BCH, {}, rate('9')), [refused({ code: 1 })], { code: 1 }],
  [
    'no confirmed coins',
    COIN.BCH,
    transfer(COIN.BCH, {}, rate('9')),
    [refused({ code: 2 })],
    'error@pendingtransactions',
  ],
  [
    'an amount below the minimum',
    COIN.BCH,
    transfer(COIN.BCH, {}, rate('9')),
    [refused({ coin: COIN.BCH, code: 4 })],
    'error@dust',
  ],
  ['a refusal without a reason', COIN.BCH, transfer(COIN.BCH, {}, rate('9')), [refused({})], 'error@calcFee'],
  [
    'a gas price of 0',
    COIN.ETH,
    transfer(COIN.ETH, {}, { customFee: { gasPrice: { value: '0' }, gasLimit: { value: '21000' } } }),
    [],
    'error@calcFee',
  ],
])('`calcFee` returns the right fee or error for %s', async (_name, family, params, answers, expected) => {
  const send = vi.spyOn(walletSdk, 'send');
  // Each answer is used once. A further call would reach the real `send`, because the spy has no
  // other implementation.
  for (const one of answers) send.mockResolvedValueOnce(one);
  // A rejection is turned into the error's name, so that fees and errors can share one column of
  // the table.
  const fee = await new ChainService(family).calcFee(params, CUSTOM).catch(({ name }) => name);
  // An expected object needs to match only in part, while text must be equal.
  expect(fee).toEqual(typeof expected === 'object' ? expect.objectContaining(expected) : expected);
  expect(send).toHaveBeenCalledTimes(answers.length);
});

test('without an estimate, XRP costs the ledger’s base fee and BNB costs nothing', async () => {
  // Zeros mean that no estimate is stored. For BNB, `estimateFee` then asks for a refresh, which
  // does nothing here, and reads 0 again.
  const none = { low: 0, standard: 0, high: 0, renderPrecision: 0 };
  vi.spyOn(statusStore, 'getEstimatedNetworkFee').mockReturnValue(none);
  const feeOf = (family: CoinId) => new ChainService(family).calcFee(transfer(family, {}), HIGH);
  // This is 10 drops, as XRP has 6 decimals.
  expect(await feeOf(COIN.XRP)).toBe('0.00001');
  expect(await feeOf(COIN.BNB)).toBe('0');
});

// --- Requests to the wallet SDK ---

const WHOLE = { optimize: 1000, noDust: true };
/**
 * This id differs from the coin's, which makes the transfer one of a token. The ETH row passes a
 * precision of 8 but expects 1000000 for an amount of 1, so the 6 decimals must come from the
 * built-in list and not from the parameters.
 */
const ERC20 = '0xdac17f958d2ee523a2206206994597c13d831ec7';
/**
 * An empty field counts as not filled in: with only the nonce given, the gas price still follows
 * the priority and the limit is the usual 21000. Prices are in gwei, and digits below 1 wei are
 * cut off, so 1.0000000019 becomes 1000000001.
 */
const gas = (gasPrice: string, gasLimit: string, nonce = '') => ({
  customFee: { gasPrice: { value: gasPrice }, gasLimit: { value: gasLimit }, nonce: { value: nonce } },
});

test.each<[string, CoinId, priority: 1 | 2 | 3 | 4, SendParams, baseUnits: string, jsonOptions: object]>([
  [
    'an amount that leaves enough for the fee',
    COIN.BTC,
    STANDARD,
    transfer(COIN.BTC, { amount: '0.999' }),
    '99900000',
    { satsPerBytes: 2, ...WHOLE },
  ],
  [
    'an amount that leaves too little for the fee',
    COIN.BTC,
    HIGH,
    transfer(COIN.BTC, { amount: '0.99900001' }),
    '99900000',
    { satsPerBytes: 3, sendAll: true },
  ],
  [
    'a fee level below the minimum at which nodes relay transactions',
    COIN.DOGE,
    LOW,
    transfer(COIN.DOGE, { amount: '5', value: '9' }),
    '500000000',
    { satsPerBytes: 100, ...WHOLE },
  ],
  [
    'an amount with more decimals than the coin has',
    COIN.BCH,
    LOW,
    transfer(COIN.BCH, { amount: '0.123456789' }),
    '12345678',
    { satsPerBytes: 1, ...WHOLE },
  ],
  [
    'the whole balance of ETH',
    COIN.ETH,
    STANDARD,
    transfer(COIN.ETH, { precision: 18 }, { estimatedFee: '0.00042' }),
    '999580000000000000',
    { gasPrice: '2000000000', gasLimit: '21000' },
  ],
  [
    'a token without decimals',
    COIN.BSC,
    HIGH,
    transfer(COIN.BSC, { id: ERC20, precision: 0, amount: '3' }),
    '3',
    { gasPrice: '3000000000', gasLimit: '90000', tokenID: ERC20 },
  ],
  [
    'a token with a custom fee',
    COIN.ETH,
    CUSTOM,
    transfer(COIN.ETH, { id: ERC20, precision: 8 }, gas('1.0000000019', '65000')),
    '1000000',
    { gasPrice: '1000000001', gasLimit: '65000', tokenID: ERC20 },
  ],
  [
    'a replacement of a pending transfer, whose amount is missing from the balance',
    COIN.ETH,
    HIGH,
    transfer(COIN.ETH, { precision: 18, value: '0.2' }, gas('', '', '7')),
    '1000000000000000000',
    { gasPrice: '3000000000', gasLimit: '21000', nonce: '7' },
  ],
  ['BNB without a memo', COIN.BNB, STANDARD, transfer(COIN.BNB, {}), '99900000', { memo: '' }],
  [
    'the whole balance of a token',
    COIN.BNB,
    STANDARD,
    transfer(COIN.BNB, { id: 'AVA-645' }, { memoCode: 'Hi' }),
    '100000000',
    { memo: 'Hi', tokenID: 'AVA-645' },
  ],
  [
    'XRP with a tag',
    COIN.XRP,
    STANDARD,
    transfer(COIN.XRP, { precision: 6, value: '9' }, { estimatedFee: '0.000012', memoCode: '12345' }),
    '1000000',
    { fee: 12, tag: '12345' },
  ],
  [
    'the whole balance of XRP without an estimated fee',
    COIN.XRP,
    STANDARD,
    transfer(COIN.XRP, { precision: 6 }, { estimatedFee: '0' }),
    '999990',
    { fee: 10 },
  ],
])(
  'the wallet SDK gets the right amount and options for %s',
  async (name, family, priority, params, amount, jsonOptions) => {
    // `ERC20` is in the wallet's built-in list of tokens on ETH, but not in the one for BSC. So for BSC, the decimals
    // come from the asset that is stored here.
    const controller = openAccountsStore().getBalancesController('sender', COIN.BSC);
    await controller.save({ id: ERC20, name: 'One', balance: '3', precision: 0 });
    const send = vi.spyOn(walletSdk, 'send').mockResolvedValue(costs('1'));
    // The nonce is text and differs from the 7 in the replacement row, so the check for the number
    // 5 below shows that the pending record takes it from the signed transaction and not from the
    // request.
    const signed = { address: 'sender', coin: family, rawTX: '00', specific: { nonce: '5' } };
    vi.spyOn(walletSdk, 'signTransaction').mockResolvedValue({ ...costs('1'), ...signed });
    // Runs the job at once and passes its result on, so no queue is involved.
    vi.spyOn(walletSdk, 'inTurn').mockImplementation((_coin, _address, job) => job());
    vi.spyOn(walletSdk, 'transactionID').mockReturnValue(name);
    const broadcast = vi.spyOn(walletSdk, 'broadcast').mockResolvedValue({ outcome: 'taken', txID: name, txid: name });
    const service = new ChainService(family);
    const { token, memoCode = '' } = params;
    const pending = await service.signAndBroadcast('1', params, priority);
    // This has to come before the attempts below, which call `send` again and would break the
    // check for a single call.
    expect(send).toHaveBeenCalledExactlyOnceWith({ from: 'sender', to: 'receiver', coin: family, amount, jsonOptions });
    // The pending record keeps the amount that the user entered, even where less is sent: 1 BNB
    // here, but 99900000 base units in the request.
    expect(pending).toMatchObject({ hash: name, amount: Number(token.amount), assetId: token.id });
    if (family === COIN.ETH) expect(pending.eth?.nonce).toBe(5);
    // Coins without a memo or tag fall through to the empty text, which is also the default of
    // `memoCode`.
    expect(pending.bnb?.memo ?? pending.xrp?.tag ?? '').toBe(memoCode);

    // A refused broadcast resolves with an outcome and doesn't reject, so the service itself has
    // to turn it into an error.
    broadcast.mockResolvedValue({ outcome: 'refused', txID: '', txid: '', reason: new Error('no') });
    await expect(service.signAndBroadcast('1', params, priority)).rejects.toThrow('broadcast');
    // Now the SDK already refuses to build the transfer, so the error names the signing step and
    // not the broadcast.
    send.mockResolvedValue(refused({}));
    await expect(service.buildAndSignTransaction('1', params, priority)).rejects.toThrow('signTransaction');
  },
);

test.each(Object.entries(OTHERS))(
  '%s: a transfer that can’t be paid in full isn’t sent at all',
  async (ticker, family) => {
    const send = vi.spyOn(walletSdk, 'send');
    // With a fee of 0.001, these are more than the balance of 1, a balance that is smaller than
    // the fee, zero, and no amount at all.
    for (const token of [{ amount: '100' }, { amount: '0.0005', value: '0.0005' }, { amount: '0' }, { amount: '' }]) {
      const built = new ChainService(family).buildAndSignTransaction('1', transfer(family, token), STANDARD);
      // The second argument of `expect` names the token in the failure message, because the four
      // cases share one test.
      await expect(built, JSON.stringify(token)).rejects.toMatchObject({
        name: 'TransactionRequestError',
        message: `signTransaction ${ticker} error.`,
      });
    }
    expect(send).not.toHaveBeenCalled();
  },
);

// The shown fee is 0.001 BTC, or 100000 satoshis, so 200001 is the first value above twice that.
// The limit doesn't apply to a custom fee.
test('a transfer isn’t signed if its fee has more than doubled since it was shown', async () => {
  // Returning the built transaction unchanged lets the custom build finish without a real key.
  const signed = vi.spyOn(walletSdk, 'signTransaction').mockImplementation(async (_pin, built) => built as SdkBuild);
  vi.spyOn(walletSdk, 'send').mockResolvedValue(costs('200001'));
  const build = (priority: 2 | 4) =>
    new ChainService(COIN.BTC).buildAndSignTransaction('1', transfer(COIN.BTC, { amount: '0.5' }, rate('9')), priority);
  await expect(build(STANDARD)).rejects.toThrow('signTransaction BTC error.');
  // Checked between the two builds, because the second one does sign.
  expect(signed).not.toHaveBeenCalled();
  await expect(build(CUSTOM)).resolves.toBeDefined();
});

// --- History ---

const record = (family: CoinId, more: Partial<Transaction>): Transaction => ({
  hash: 'h',
  assetId: String(family),
  assetName: 'A',
  type: 1,
  block: 5,
  amount: 1234.56789,
  status: 1,
  fromAddress: 'one',
  toAddress: 'other',
  timestamp: 9,
  confirmations: 1,
  smartContract: null,
  swap: null,
  ...({ family, ...more } as Pick<Transaction, 'family'>),
});
/**
 * The fee fits the other numbers: 21000 gas at 20 gwei is 420000 gwei, or 0.00042 of the coin.
 */
const gasPart = { nonce: 7, gasLimit: 21000, gasUsed: 0, gasPrice: 20, fee: 0.00042 };

// The amount 1234.56789 is cut to 1,234.56, not rounded up. Address prefixes are removed, and the
// viewer "One" matches the sender "ONE", so case doesn't count when deciding whether a row is
// outgoing. A `gasUsed` of 0 is shown as null, and a swap without a block or confirmations is
// unconfirmed with status 2.
test.each<[string, Transaction, object]>([
  ['no fee', record(COIN.BTC, {}), { fees: { networkFee: null }, formatedAmount: '1,234.56', contractAddress: [] }],
  [
    'several senders, with a prefix',
    record(COIN.BCH, { fromAddress: 'bitcoincash:two,bitcoincash:ONE', btc: { fee: 0.00000226 } }),
    {
      fees: { networkFee: '0.00000226 BCH' },
      from: ['two', 'ONE'],
      addresses: ['two,ONE', 'other'],
      isSend: true,
      iconName: 'transfer-angle-up',
    },
  ],
  [
    'gas',
    record(COIN.BSC, { bsc: gasPart, assetId: ERC20, type: 2, precision: 6 }),
    {
      fees: { networkFee: '0.00042 BNB', gasLimit: '21,000', gasUsed: null, gasPrice: '20 (gwei)' },
      nonce: 7,
      family: 26,
      tokenPrecision: 6,
      contractAddress: [ERC20],
      type: 'Transfer Asset',
      rawFee: { fee: 0.00042, gasPrice: 20, gasLimit: 21000 },
    },
  ],
  [
    'a swap that is under way',
    record(COIN.ETH, { type: 8, confirmations: 0, block: null }),
    {
      swap: { status: 2, base: ' ', quote: ' ', broadcastId: '' },
      confirmed: false,
      iconName: 'exchange',
      nonce: null,
    },
  ],
  [
    'a memo',
    record(COIN.BNB, { bnb: { type: '', memo: 'Hi', fees: 0.000375, code: 0 } }),
    { memoCode: 'Hi', fees: { networkFee: '0.000375 BNB' } },
  ],
  [
    'no tag',
    record(COIN.XRP, { xrp: { type: '', tag: null, fee: 1 } }),
    { memoCode: '', fees: { networkFee: '1.00 XRP' } },
  ],
])('a stored transaction with %s is converted to the right row', (_name, stored, expected) => {
  // The list must hold exactly one row, but fields that `expected` doesn't mention may have any
  // value.
  expect(new ChainService(stored.family).parseTransactionsToUI([stored], 'One')).toEqual([
    expect.objectContaining(expected),
  ]);
});

test('a record that can’t be read is left out, and the others are shown', () => {
  const good = record(COIN.LTC, {});
  const service = new ChainService(COIN.LTC);
  // Comparing with the list of the good record alone shows that the bad one leaves neither an
  // empty row nor an error behind.
  expect(service.parseTransactionsToUI([null as never, good], 'One')).toEqual(
    service.parseTransactionsToUI([good], 'One'),
  );
});

test('fees are always stored in the same field, whatever the back end calls it', () => {
  // Both fields are taken out so that the calls below can supply them in the form in which the
  // back end sends them.
  const { btc: _btc, bnb: _bnb, ...fetched } = record(COIN.LTC, {});
  const bnb = { type: '', memo: '', fees: null, fee: 0.5, code: 0 };
  // LTC's fee arrives under `ltc` but ends up under `btc`, even though an empty `btc` part came
  // along.
  expect(
    readTransaction({ ...fetched, smartContract: null, btc: {} as never, ltc: { fee: 0.1 } }, COIN.LTC).btc,
  ).toEqual({ fee: 0.1 });
  // For BNB, the value of `fee` moves to `fees`, the field that `paidWith` reads.
  expect(readTransaction({ ...fetched, smartContract: null, bnb }, COIN.BNB).bnb?.fees).toBe(0.5);
});

test.each(Object.entries(OTHERS))('%s has no staking, so staking operations return null', async (_ticker, family) => {
  const service = new ChainService(family);
  // One request fits all three operations. Null is also the default result in `BaseChainService`.
  const request = { address: '', amount: '1', resource: 0, tokenID: '1' } as const;
  expect(await service.submitFreeze('1', request)).toBeNull();
  expect(await service.submitUnfreeze('1', request)).toBeNull();
  expect(await service.staking('1', request)).toBeNull();
});
