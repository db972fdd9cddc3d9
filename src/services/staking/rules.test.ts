/*
 * Checks the staking rules as pure functions: which operations a balance can pay for, how the
 * remaining time is worded, and how votes are added up.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { ZEL_ADDRESS } from '@/config/tokens';
import { canPayStakingFees, getVoteCountFromList, translateStakingTimestamp } from './rules';

const entry = { resource: 'ENERGY', delegateTo: 'a', address: 'a', amount: '1', time: 0 } as const;

// The last column lists the payable operations in the order of the result's keys. For ZEL, 12 TRX
// cover the 10 for claim and unfreeze, but not the 20 for staking or the 15 for withdraw. For TRX,
// two withdrawals need 2 × 0.3 = 0.6.
test.each<[string, [balance: string, energy: string, tokenId: string, unfreezes: number], string]>([
  ['energy alone', ['5', '120000', ZEL_ADDRESS, 0], 'staking claim unfreeze withdraw'],
  ['some TRX', ['12', '0', ZEL_ADDRESS, 0], 'claim unfreeze'],
  ['TRX for two withdrawals', ['0.6', '0', '1', 2], 'staking withdraw'],
  ['TRX for one of two withdrawals', ['0.5', '0', '1', 2], 'staking'],
  ['no TRX, with nothing to withdraw,', ['0', '0', '1', 0], 'withdraw'],
  ['another token', ['99', '999999', 'T1', 0], ''],
])('%s pays for the right staking operations', (_name, [balance, energy, tokenId, unfreezes], operations) => {
  const info = { especificInfo: { toUnfreezeList: Array(unfreezes).fill(entry) } };
  const payable = Object.entries(canPayStakingFees(info, balance, energy, tokenId)).filter(([, can]) => can);
  expect(payable.map(([name]) => name).join(' ')).toBe(operations);
});

test.each([
  [0, ''],
  [-1, 'Available'],
  [51 * 3600, 'Available in ≃ 3 Days'],
  [2.5 * 3600, 'Available in ≃ 3 hours'],
  [90, 'Available in ≃ 2 Minutes'],
])('a stake that becomes available in %i seconds has the label "%s"', (seconds, text) => {
  vi.useFakeTimers({ now: 1e12 });
  onTestFinished(() => void vi.useRealTimers());
  // `seconds &&` passes 0 on as it is, which means that there is no time. 51 hours are 2.125 days,
  // which are shown as 3.
  expect(translateStakingTimestamp(seconds && 1e12 + seconds * 1000)).toBe(text);
});

test('the votes in a list are added up by the given field', () => {
  // A string and a number are mixed because each value has to be converted before it is added.
  expect(getVoteCountFromList([{ value: '2' }, { value: 3 }], 'value')).toBe(5);
  expect(getVoteCountFromList(null)).toBe(0);
});
