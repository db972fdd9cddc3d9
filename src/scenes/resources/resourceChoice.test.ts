/*
 * Checks how frozen amounts become list rows, at a fixed time so that dates and waiting times are
 * predictable.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { ownFreeze, parseUnfreezeListItem, unfreezeBlockedDays } from './resourceChoice';

const OWN = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
/**
 * Months count from zero, so 4 is May. The local time matches the local formatting in any time
 * zone.
 */
const NOW = new Date(2026, 4, 17, 15, 5);
beforeAll(() => void vi.useFakeTimers({ now: NOW }));
afterAll(() => void vi.useRealTimers());

const frozen = (frozen: string, expires: number) => ({ frozen, expires: String(expires) });
/**
 * Bandwidth unlocked one millisecond ago, hence "03:04 PM" below, and energy unlocks in two days.
 */
const record = {
  address: OWN,
  bandwidth: frozen('1.234567', NOW.getTime() - 1),
  energy: frozen('100', NOW.getTime() + 2 * 86_400_000),
};

test('frozen TRX are listed by resource, with the time from which they can be unfrozen', () => {
  const own = ownFreeze(OWN, record);
  const common = { id: '3', to: OWN, description: 'Unfreeze to: #TGrLpr...EsbKsE' };
  const over = NOW.getTime() - 1;
  const waiting = NOW.getTime() + 2 * 86_400_000;
  expect(parseUnfreezeListItem(own, 'BANDWIDTH', '3')).toEqual([
    { ...common, value: '1.23', title: '1.23 TRX', subtitle: '17/05/2026 03:04 PM', expires: over },
  ]);
  expect(parseUnfreezeListItem(own, 'ENERGY', '3')).toEqual([
    { ...common, value: '100.00', title: '100.00 TRX', subtitle: '19/05/2026 03:05 PM', expires: waiting },
  ]);
  expect([over, waiting].map(unfreezeBlockedDays)).toEqual([null, 'in 2 days']);
});

test('TRX that another account has frozen for itself are not listed', () => {
  // The record's address differs, so both expiry times become 0, which means no row.
  expect(parseUnfreezeListItem(ownFreeze('TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2', record), 'ENERGY', '0')).toEqual([]);
});
