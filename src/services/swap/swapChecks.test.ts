/*
 * Checks whether swaps can be paid and started, and what amount is converted. `SwapChecks` opens
 * the accounts store itself, so the state is prepared there and not passed in. It must be ready
 * before a check runs.
 */
import { COIN } from '@wallet-sdk/coins';
import { afterAll, expect, test } from 'vitest';
import { ZEL_ADDRESS } from '@/config/tokens';
import { openAccountsStore } from '@/wallet/accountsStore';
import { type SwapCheck, SwapChecks } from './swapChecks';

const store = openAccountsStore();
store.currentAddress = 'Tme';
// The message for a BTC swap that fails needs an asset of family 2, since `getFamilyName` throws
// without one.
await store.getBalancesController('bc1q', 2).init();
afterAll(() => store.deleteAll());

const ENERGY = /TRX or energy/;
const BITCOIN = /enough BTC/;

// Sending 100 of 104 TRX leaves 4, too little to burn, so only bandwidth can help. A negative fee
// is refused before resources count. For BTC, both the amount and the balance after the network
// fee must reach the minimum: 0.01 - 0.0002 = 0.0098 passes 0.005 but not 0.0099.
test.each<[string, [bandwidth: string, energy: string], Partial<SwapCheck>, message: RegExp | '']>([
  ['TRX that leaves less than 5', ['300', '0'], { amountToSend: 100, mainAssetBalance: 104 }, ENERGY],
  ['TRX with enough bandwidth', ['600', '0'], { amountToSend: 100, mainAssetBalance: 104 }, ''],
  ['a negative fee', ['600', '0'], { amountToSend: 100, mainAssetBalance: 104, feeAmount: -1 }, ENERGY],
  ['ZEL with enough energy', ['0', '25000'], { assetId: ZEL_ADDRESS, mainAssetBalance: 2 }, ''],
  ['ZEL without enough energy', ['0', '15000'], { assetId: ZEL_ADDRESS, mainAssetBalance: 2 }, ENERGY],
  ['the whole balance of BTC', ['0', '0'], { family: 2, assetId: '2', minAmountPay: 0.005 }, ''],
  ['an amount of BTC below the minimum', ['0', '0'], { family: 2, assetId: '2', minAmountPay: 0.02 }, BITCOIN],
  [
    'BTC that fall below the minimum after the fee',
    ['0', '0'],
    { family: 2, assetId: '2', minAmountPay: 0.0099 },
    BITCOIN,
  ],
  ['a token whose fee can’t be paid', ['0', '0'], { family: 2, assetId: 'x', networkFee: 1 }, BITCOIN],
])('whether a swap can be paid: %s', (_name, [bandwidth, energy], changes, message) => {
  store.saveFreeze({ address: 'Tme', bandwidth: { amount: bandwidth }, energy: { amount: energy } });
  const swap = { family: COIN.TRX, assetId: '1', amountToSend: 0.01, mainAssetBalance: 0.01, networkFee: 0.0002 };
  const result = SwapChecks.checkCanSwap({ ...swap, feeAmount: 0, minAmountPay: 0, ...changes });
  // An empty `message` stays an empty string here, so a swap that can be paid must return no text
  // at all.
  expect(result).toEqual({ canSwap: message === '', message: message && expect.stringMatching(message) });
});

test('the rate of a pair is calculated, and the amount that is converted after the fees', () => {
  expect(SwapChecks.calculateQuotation(1, 3, 4)).toBe('0.3333');
  // 2 / 3 is rounded down, so it gives 0.66 and not 0.67.
  expect(SwapChecks.calculateQuotation(2, 3, 2)).toBe('0.66');
  const ether = { assetId: '3', family: COIN.ETH, precision: 18, name: '', abbr: '', icon: '' };
  const form = { selectedAsset: ether, available: '1', amount: '1' };
  // The whole balance is paid, so both fees are subtracted: 1 - 0.01 - 0.003 = 0.987. If the swap
  // fee is paid in ZEL, 0.99 remains.
  expect(SwapChecks.getTotalConvert(0.003, form, 'ETH', false, 0.01)).toBe('0.987 ETH');
  expect(SwapChecks.getTotalConvert(0.003, form, 'ETH', true, 0.01)).toBe('0.99 ETH');
  // With 2 available, the balance can cover the network fee separately, so the full amount is
  // converted.
  expect(SwapChecks.getTotalConvert(0.003, { ...form, available: '2' }, 'ETH', true, 0.01)).toBe('1 ETH');
});

test('a swap can start if there is an address and no check failed', () => {
  // Empty texts and false flags are no obstacles; a truthy value in any field but `address` is.
  expect(SwapChecks.commonChecks({ address: 'a', memoError: '', checkingAccount: false })).toBe(true);
  expect(SwapChecks.commonChecks({ address: '' })).toBe(false);
  expect(SwapChecks.commonChecks({ address: 'a', memoError: 'Too long' })).toBe(false);
  expect(SwapChecks.commonChecks({ address: 'a', errorCalcFee: true })).toBe(false);
});
