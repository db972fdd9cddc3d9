/*
 * Checks the functions that turn transaction rows into labels, details and merged lists, without a
 * network or a wallet. `row` builds a confirmed outgoing transfer, `swap` builds the swap part of
 * a row, and a test overrides just the fields that it is about. Only the merging test depends on
 * time, so it fixes the clock.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { getTransalationStatus, getTranslatedType, parseTxToDetail, splitStatus, txUnion } from './transactionWords';
import type { TransactionRow } from './types';

const row = (more: Partial<TransactionRow> = {}): TransactionRow => ({
  id: 'h',
  block: 0,
  type: 'Transfer',
  amount: 1,
  formatedAmount: '1',
  tokenId: '1',
  tokenName: 'TRX',
  timestamp: 9,
  time: 9,
  contractAddress: [],
  from: ['a'],
  to: ['b'],
  confirmed: true,
  status: 1,
  swap: null,
  fees: {},
  iconName: 'transfer-angle-up',
  description: '',
  addresses: ['a', 'b'],
  isSend: true,
  ...more,
});
const swap = (status: 1 | 2 | 3, broadcastId = '') => ({ status, base: 'TRX', quote: 'ZEL', broadcastId });

// The second case stays confirmed but has status 2, so both fields have to agree before a row
// reads as confirmed. A swap with status 1 has no label of its own and falls through to the checks
// of the deposit.
test.each<[Partial<TransactionRow>, string]>([
  [{}, 'Confirmed'],
  [{ status: 2 }, 'Unconfirmed'],
  [{ confirmed: false }, 'Unconfirmed'],
  [{ confirmed: false, status: 3 }, 'Revoked'],
  [{ type: 'Swap', swap: swap(1) }, 'Confirmed'],
  [{ type: 'Swap', swap: swap(2) }, 'Awaiting/In Progress'],
  [{ type: 'Swap', swap: swap(3) }, 'Failed. Please write to support@pelora.example'],
])('the status of %o is "%s"', (changes, status) => {
  expect(getTransalationStatus(row(changes))).toBe(status);
});

// The split needs a full stop followed by a space, so the dot inside the mail address doesn't cut
// the advice short.
test.each([
  ['Failed. Please write to support@pelora.example', 'Failed', 'Please write to support@pelora.example'],
  ['Awaiting/In Progress', 'Awaiting/In Progress', ''],
])('"%s" is split into the status and the advice for the user', (text, status, advice) => {
  expect(splitStatus(text)).toEqual({ status, advice });
});

test('a transfer is shown as sent or received, and an unknown type as a transaction', () => {
  expect(getTranslatedType('Transfer Asset', true)).toBe('Sent');
  expect(getTranslatedType('Transfer', false)).toBe('Received');
  expect(getTranslatedType('', true)).toBe('Transaction');
});

test('the details of a pending transfer contain the data for speeding it up, and those of a vote the representatives', () => {
  expect(parseTxToDetail(null)).toBeNull();
  expect(parseTxToDetail(row())).toMatchObject({
    block: null,
    votes: [],
    freezeType: null,
    nonce: null,
    displayType: 'SENT',
    amountText: 'AMOUNT',
    speedUpData: { rawFee: { fee: 0, gasLimit: 0, gasPrice: 0 }, amount: 1, tokenId: '1', tokenPrecision: 0 },
  });
  // A precision of 0 is known, unlike a missing one. The amount must survive here, and become null
  // in the row without `tokenPrecision`, for which `speedUpTransaction` would throw.
  const token = { tokenId: '0xa', tokenPrecision: 0 };
  expect(parseTxToDetail(row(token)).speedUpData).toMatchObject({ amount: 1, tokenPrecision: 0 });
  expect(parseTxToDetail(row({ tokenId: '0xa' })).speedUpData.amount).toBeNull();
  const voteList = [{ voteAddress: 'T1', amount: 5 }];
  const trx = { bandwidth: 0, energyUsed: 0, trxBurned: 0, voteList, freeze: { days: 3, resourceType: 2 as const } };
  expect(parseTxToDetail(row({ type: 'Vote', block: 7, trx }))).toMatchObject({
    block: 7,
    freezeType: 2,
    badgeColor: '#aa33b5',
    amountText: 'TOTAL VOTES',
    votes: [{ voteAddress: 'T1', voteCount: 5 }],
  });
  expect(parseTxToDetail(row({ type: 'Smart Contract' })).showAmount).toBe(false);
});

test('fetched rows replace the shown ones, and a swap that is still pending after an hour is shown as failed', () => {
  const now = 1_000 * 3_600_000;
  vi.useFakeTimers({ now });
  onTestFinished(() => void vi.useRealTimers());
  // `hours` is the swap's age. At 0.2 hours, 720,000 ms have passed, which is less than the limit
  // of 3,600,000 ms.
  const shownSwap = (id: string, hours: number, status: 1 | 2 = 2) =>
    row({ id, type: 'Swap', confirmed: false, timestamp: now - hours * 3_600_000, swap: swap(status, id) });
  // The row "new" has the broadcast id of the shown swap "found". That swap therefore takes over
  // the id "new" and is then dropped as a duplicate.
  const fetched = [row({ id: 'new', swap: swap(1, 'found') }), row({ id: 'known', amount: 2 })];
  const shown = [row({ id: 'known' }), row({ id: 'old' }), shownSwap('found', 2), shownSwap('lost', 2)];
  const before = structuredClone(shown);
  const union = txUnion(fetched, [...shown, shownSwap('young', 0.2), shownSwap('done', 2, 1)]);
  // `toMatchObject` also compares the length of arrays, so a leftover row "found" would fail here.
  expect(union).toMatchObject([
    { id: 'new', block: 0, status: 1 },
    { id: 'known', block: 0, status: 1 },
    { id: 'old', block: 0, status: 1 },
    { id: 'lost', block: -1, status: 3 },
    { id: 'young', block: 0, status: 1 },
    { id: 'done', block: 0, status: 1 },
  ]);
  expect(union[1]?.amount).toBe(2);
  expect(union[3]?.swap?.status).toBe(3);
  // The overdue swap must be changed in a copy, because the caller still holds the shown rows.
  expect(shown).toEqual(before);
});
