/*
 * Checks how a transaction becomes the text, colours and position of its row in the history. Each
 * case changes a few fields of one confirmed transfer and passes the result to the functions under
 * test, which need no rendering. The head and the address lines are joined into short strings, so
 * a table can state what the user reads. The last test covers the layout, where heights must add
 * up and keys must differ.
 */
import { expect, test } from 'vitest';
import { Colors } from '@/config/colors';
import { REWARDS_ADDRESS } from '@/config/tokens';
import { SwapStatus, type TransactionRow, TransactionStatus } from '@/services/chains/types';
import { addressLines, frameRows, headOf } from './rowContent';

const ALICE = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
const BOB = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';

/**
 * The changes replace whole fields, so a case that passes `from` must give the complete list of
 * senders.
 */
const row = (changes: Partial<TransactionRow> = {}): TransactionRow => ({
  id: 'hash',
  block: 1,
  type: 'Transfer',
  amount: 12.5,
  formatedAmount: '12.5',
  tokenId: '1',
  tokenName: 'TRX',
  timestamp: 0,
  time: 0,
  contractAddress: [],
  from: [ALICE],
  to: [BOB],
  confirmed: true,
  swap: null,
  fees: {},
  status: TransactionStatus.SUCCEED,
  iconName: '',
  description: '',
  addresses: [ALICE, BOB],
  isSend: false,
  ...changes,
});
/**
 * The quote is fixed, so a case can vary only the status and the base.
 */
const swap = (status: SwapStatus, base = 'BTC') => ({ status, base, quote: 'TRX', broadcastId: '' });

// The fourth column joins amount and token. An amount of "0.00" counts as zero and hides the token
// too. Freeze and Smart Contract drop the token's name, while Unfreeze shows TRX even if the
// transaction names no token. For the running swap, the swap's status wins over the row's own
// SUCCEED.
test.each<[Partial<TransactionRow>, badge: string, color: string, value: string, status: string]>([
  [{ isSend: true }, 'SENT', '#4C6CDF', '12.5 TRX', 'check Confirmed'],
  [{ type: 'Transfer Asset', confirmed: false }, 'RECEIVED', '#4C6CDF', '12.5 TRX', 'check Unconfirmed'],
  [{ status: TransactionStatus.FAILED }, 'RECEIVED', '#4C6CDF', '12.5 TRX', 'close Revoked'],
  [{ formatedAmount: '0.00' }, 'RECEIVED', '#4C6CDF', '', 'check Confirmed'],
  [{ formatedAmount: '1,200' }, 'RECEIVED', '#4C6CDF', '1,200 TRX', 'check Confirmed'],
  [{ type: 'Rewards Withdraw' }, 'REWARDS', '#4C6CDF', '12.5 TRX', 'check Confirmed'],
  [{ type: 'Freeze' }, 'FREEZE', '#25b9e3', '12.5', 'check Confirmed'],
  [{ type: 'Unfreeze', tokenName: '' }, 'UNFREEZE', '#1f6986', '12.5 TRX', 'check Confirmed'],
  [{ type: 'Vote' }, 'VOTE', '#aa33b5', '12.5 TRX', 'check Confirmed'],
  [{ type: 'Smart Contract' }, 'CONTRACT', '#8520d0', '12.5', 'check Confirmed'],
  [{ type: 'Smart Contract', amount: null }, 'CONTRACT', '#8520d0', '', 'check Confirmed'],
  [{ type: 'Swap', swap: swap(SwapStatus.RUNNING) }, 'SWAP', '#CB3485', '12.5 TRX', 'history Awaiting/In Progress'],
  [{ type: '' }, 'TRANSACTION', '#4a69e2', '', 'check Confirmed'],
])('the row of the transaction %o has the badge %s', (changes, badge, badgeColor, value, status) => {
  const head = headOf(row(changes));
  expect(head).toMatchObject({ badge, badgeColor });
  // Empty parts are removed before joining, so a row without a token gives "12.5" with no trailing
  // space.
  expect([head.amount, head.tokenName].filter(Boolean).join(' ')).toBe(value);
  expect(`${head.statusIcon} ${head.statusText}`).toBe(status);
});

test('the status icon of a failed transaction is red, and that of a pending one is orange', () => {
  expect(headOf(row({ status: TransactionStatus.FAILED })).statusColor).toBe(Colors.brightRed);
  expect(headOf(row({ status: TransactionStatus.UNCONFIRMED })).statusColor).toBe(Colors.brightOrange);
});

// Thirteen senders leave 12 beyond the first, which are capped to "9+"; two receivers give "1+".
// An empty sender removes the To line as well, because these two appear only together, but the
// contract stays. A base of one space counts as unknown, so the swap has no pair.
test.each<[string, Partial<TransactionRow>, string[]]>([
  ['a transfer', {}, ['From: TGrLpr...EsbKsE', 'To: TK9cxu...81SJg2']],
  [
    'a token',
    { contractAddress: [BOB] },
    ['From: TGrLpr...EsbKsE', 'To: TK9cxu...81SJg2', 'Contract: TK9cxu...81SJg2'],
  ],
  ['an empty sender', { from: [''], contractAddress: ['1002000'] }, ['Contract: 1002000']],
  ['many senders', { from: Array(13).fill(ALICE) }, ['From: TGrLpr...EsbKsE 9+', 'To: TK9cxu...81SJg2']],
  ['two receivers', { to: [BOB, ALICE] }, ['From: TGrLpr...EsbKsE', 'To: TK9cxu...81SJg2 1+']],
  ['rewards', { from: [REWARDS_ADDRESS] }, ['From: @Pelora_Rewards', 'To: TK9cxu...81SJg2']],
  ['a swap', { swap: swap(SwapStatus.RUNNING) }, ['Pair: BTC-TRX']],
  ['a swap of nothing known', { swap: swap(SwapStatus.RUNNING, ' ') }, []],
  ['a failed swap', { swap: swap(SwapStatus.FAILED) }, ['Pair: BTC-TRX', 'Please write to support@pelora.example']],
])('a row of the history shows the right addresses: %s', (_, changes, lines) => {
  const shown = addressLines(row(changes)).map(
    ({ title, text, more }) => `${title ? `${title}: ` : ''}${text}${more ? ` ${more}` : ''}`,
  );
  expect(shown).toEqual(lines);
});

test('each row starts where the previous one ends, and has a unique key', () => {
  // The first two rows share the id "hash", so the second gets the key "hash-1". They have two and
  // three address lines and the swap has one, which gives heights of 128, 146 and 110 and offsets
  // of 0, 128 and 274.
  const rows = [row(), row({ contractAddress: [BOB] }), row({ id: 'other', swap: swap(SwapStatus.SUCCEED) })];
  const frames = frameRows(rows);
  expect(new Set(frames.map(({ key }) => key)).size).toBe(3);
  // The last frame is left out because no row follows it.
  for (const [index, { offset, length }] of frames.slice(0, -1).entries()) {
    expect(frames[index + 1]?.offset, `row ${index + 1}`).toBe(offset + length);
  }
  expect(frames[1]?.length).toBeGreaterThan(frames[0]?.length ?? 0);
});
