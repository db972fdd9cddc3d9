/*
 * Pins down the limits that decide whether a transfer, a memo, a custom fee or a replacement with
 * a higher fee is accepted. Most cases are table rows just below and just above a limit, so a
 * changed comparison makes one of them fail. The rules take plain values, but those for TRX also
 * depend on the bandwidth of the current account, which the tests put into the shared accounts
 * store first.
 */
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { afterAll, expect, test } from 'vitest';
import { openAccountsStore } from '@/wallet/accountsStore';
import * as rules from './sendRules';

const store = openAccountsStore();
// `canSend` isn't given the sender's address, so this must be the address under which the
// bandwidth is saved below.
store.currentAddress = 'Tme';
// The records saved here would otherwise stay in the store after the last test.
afterAll(() => store.deleteAll());

/**
 * Any id other than that of the coin makes a transfer a token transfer. This one is used with
 * family 1, so TRX pays for it.
 */
const ZEL = 'Tzel';

// The arguments are the amount, the fee, the balance of what is sent, the balance of the chain's
// coin, the asset id and the family. With a bandwidth of 400, sending 5 of 10 TRX leaves exactly 5
// and passes, but 5.000001 leaves 4.999999 and fails. For a coin, the amount may exceed the
// balance as long as the fee is below that balance.
test.each<[string, string, Parameters<typeof rules.canSend>, boolean]>([
  ['all TRX with bandwidth', '600', [10, 0, 10, 10, '1', '1'], true],
  ['an amount that leaves 5 TRX', '400', ['5', 0, 10, 10, '1', '1'], true],
  ['an amount that leaves less than 5 TRX', '400', ['5.000001', 0, 10, 10, '1', '1'], false],
  ['a TRON token with too little TRX', '600', [1, 0, 9, '4.99', ZEL, '1'], false],
  ['a TRON token', '0', [1, 0, 9, 5, ZEL, '1'], true],
  ['a zero fee', '0', [1, 0, 9, 9, '2', '2'], false],
  ['a coin, even if the amount exceeds the balance', '0', ['77', '0.0001', '0.0002', 0, '2', '2'], true],
  ['a fee as high as the balance', '0', [1, '0.0001', '0.0001', 0, '2', '2'], false],
  ['a token, but not enough coins for its fee', '0', [1, '0.01', 9, '0.009', '0xa', '3'], false],
  ['more tokens than the balance', '0', [10, '0.01', 9, 1, '0xa', '3'], false],
  ['a token', '0', [9, '0.01', 9, '0.01', '0xa', '3'], true],
])('whether a transfer can be sent: %s', (_name, bandwidth, transfer, expected) => {
  // Each row replaces the bandwidth before the call, so the rows don't depend on their order.
  store.saveFreeze({ address: 'Tme', bandwidth: { amount: bandwidth } });
  expect(rules.canSend(...transfer)).toBe(expected);
});

// Sending everything means that amount and fee together exceed the balance: 1 + 0.6 is more than
// 1, while 0.5 + 0.2 isn't. After the fee of 0.6 only 0.4 of the coin would arrive, less than the
// fee itself, hence the alert. Token rows never count as sending everything, as their fee is paid
// from another balance.
test.each<[Parameters<typeof rules.askForLowPriority>, string, boolean]>([
  [[1, 0, 1, 1, '2', '2'], '', false],
  [[1, 2, 1, 1, '2', '2'], 'feeGreaterThanBalance', true],
  [[1, 1, 1, 1, '2', '2'], 'amountLessThanZero', true],
  [[1, 0.6, 1, 1, '2', '2'], 'feeGreaterThanAmount', true],
  [[0.1, 0.2, 1, 1, '2', '2'], 'feeGreaterThanAmount', false],
  [[0.5, 0.2, 1, 1, '2', '2'], '', false],
  [[1, 2, 1, 1, '0xa', '3'], 'feeGreaterThanBalance', false],
  [[1, 1, 1, 1, '0xa', '3'], '', false],
])(
  'a transfer with the amount, fee, balances and ids %o has the alert "%s" and counts as sending everything: %s',
  (transfer, alert, sendsAll) => {
    expect(rules.askForLowPriority(...transfer)).toBe(alert);
    expect(rules.isTryingToSendMax(...transfer)).toBe(sendsAll);
  },
);

// An XRP tag must fit into 32 bits, so 4294967295 is the highest. Eleven digits are refused even
// if their value is 1.
test.each<[CoinId, string, boolean]>([
  [COIN.XRP, '', true],
  [COIN.XRP, '4294967295', true],
  [COIN.XRP, '4294967296', false],
  [COIN.XRP, '00000000001', false],
  [COIN.XRP, '12a', false],
  [COIN.XRP, '-1', false],
  [COIN.BNB, 'a'.repeat(128), true],
  [COIN.BNB, 'a'.repeat(129), false],
  // Each é takes two bytes, and the chain limits the memo's length in bytes.
  [COIN.BNB, 'é'.repeat(65), false],
  [COIN.BTC, 'a'.repeat(999), true],
])('for the coin %i, the memo or tag "%s" is valid: %s', (family, memo, isValid) => {
  // `validateMemo` returns the error text, and an empty text means that the memo is valid.
  expect(rules.validateMemo(family, memo) === '').toBe(isValid);
});

test('the destination tag must be the same as the one that an XRP address contains', () => {
  const tagged = 'XVLhHMPHU98es4dbozjVtdWzVrDjtV18pX8yuPT7y4xaEHi';
  const validate = (tag: string, address: string) => rules.validateMemo(COIN.XRP, tag, address);
  expect(validate('7', tagged)).toBe('This address already contains the tag 4294967295. Enter the same tag, or none.');
  // An empty tag is accepted too, because the address already supplies one.
  expect(['', '4294967295'].map((tag) => validate(tag, tagged))).toEqual(['', '']);
  expect(validate('7', 'X7AcgcsBL6XDcUb289X4mJ8djcdyKaB5hJDWMArnXr61cqZ')).toBe('');
});

// The gas limit has a lower bound that depends on the asset: 21000 is enough for the coin but not
// for a token. 16777216 is the highest that passes. An empty nonce is valid, whereas an unknown
// field name never is.
test.each<[unknown, string, string, boolean]>([
  ['21000', 'gasLimit', '3', true],
  ['20999', 'gasLimit', '3', false],
  ['21000', 'gasLimit', '0xa', false],
  ['60000', 'gasLimit', '0xa', true],
  ['0', 'gasPrice', '3', false],
  ['1', 'gasPrice', '3', true],
  ['16777216', 'gasLimit', '3', true],
  ['16777217', 'gasLimit', '0xa', false],
  ['10000', 'satsPerByte', '2', true],
  ['10001', 'satsPerByte', '2', false],
  ['99', 'satsPerByte', '12', false],
  ['100', 'satsPerByte', '16', true],
  ['1.5', 'satsPerByte', '2', false],
  ['0', 'satsPerByte', '2', false],
  ['12', 'nonce', '3', true],
  ['', 'nonce', '3', true],
  ['1.2', 'nonce', '3', false],
  ['x', 'nonce', '3', false],
  ['1', 'other', '3', false],
])('the custom fee "%s" in the field %s for the asset %s is valid: %s', (value, name, assetId, isValid) => {
  expect(rules.validateCustomFeeInputs(value, name, assetId)).toBe(isValid);
});

test('a custom fee is valid only if it contains all fields that its chain needs', () => {
  const gas = { gasPrice: { value: '2' }, gasLimit: { value: '21000' } };
  const perByte = { satsPerByte: { value: '200' } };
  const isComplete = (fee: object, family: CoinId) => rules.validateCustomFee(fee, family, String(family));
  expect(isComplete(gas, COIN.BSC)).toBe(true);
  expect(isComplete(perByte, COIN.DOGE)).toBe(true);
  // A complete fee of the wrong kind is refused: ETH needs the gas fields, and BTC the fee per
  // byte.
  expect(isComplete(perByte, COIN.ETH)).toBe(false);
  expect(isComplete(gas, COIN.BTC)).toBe(false);
  expect(isComplete(perByte, COIN.XRP)).toBe(false);
  const estimate = { low: 1, standard: 2, high: 3 };
  const priorities = [1, 2, 3, 4, undefined] as const;
  // An unknown or missing priority falls back to the standard fee.
  expect(priorities.map((priority) => rules.getCurrentFee(priority, estimate))).toEqual([1, 2, 3, 2, 2]);
  // The passed fee of 9 doesn't appear in the text for TRX, unlike that for BTC.
  expect(rules.formatFeeValue(COIN.TRX, 9, 6, 'TRX')).toBe('5.00 TRX');
  expect(rules.formatFeeValue(COIN.BTC, '0.00012', 8, 'BTC')).toBe('0.00012 BTC');
});

// Only the difference between the new and the old fee has to be paid. 0.0011 is raised to 0.001 ×
// 1.15 = 0.00115, and the balance of 0.0005 covers the extra 0.00015, so the amount stays 1. With
// no balance, an extra 0.0002 leaves 0.9998 to send. A token's amount is never reduced, so an
// extra 0.002 fails with a balance of 0.001.
test.each<[string, tokenId: string, amounts: Record<'newFee' | 'pendingFee' | 'balance', string>, expected: object]>([
  [
    'a new fee that has to be raised, because it is less than 15 % higher than the old one',
    '3',
    { newFee: '0.0011', pendingFee: '0.001', balance: '0.0005' },
    { amountToSend: '1', feeAmount: '0.00115', success: true },
  ],
  [
    'a higher fee that is subtracted from the amount',
    '3',
    { newFee: '0.0012', pendingFee: '0.001', balance: '0' },
    { amountToSend: '0.9998', feeAmount: '0.0012', success: true },
  ],
  [
    'a fee that exceeds the amount and the balance',
    '3',
    { newFee: '2', pendingFee: '0.001', balance: '0' },
    { amountToSend: '0', feeAmount: '2', success: false },
  ],
  [
    'a token',
    '0xa',
    { newFee: '0.002', pendingFee: '0.001', balance: '0.001' },
    { amountToSend: '1', feeAmount: '0.002', success: true },
  ],
  [
    'a token, but not enough coins for the fee',
    '0xa',
    { newFee: '0.003', pendingFee: '0.001', balance: '0.001' },
    { amountToSend: '1', feeAmount: '0.003', success: false },
  ],
])(
  'a pending transfer is sped up with the right fee and amount, or refused: %s',
  (_name, tokenId, { newFee, pendingFee, balance }, expected) => {
    const rawFee = { fee: 0, gasLimit: 0, gasPrice: 0 };
    const detail = { speedUpData: { rawFee, amount: 1, tokenId, tokenPrecision: 18, family: COIN.ETH } };
    expect(rules.speedUpTransaction(detail, newFee, pendingFee, balance)).toMatchObject(expected);
    // Without `speedUpData` there is nothing to replace, so the call throws instead of returning
    // `success: false`.
    expect(() => rules.speedUpTransaction({} as typeof detail, 1, 1, 1)).toThrow('zel_erro_speed_up');
  },
);
