/*
 * Compares the texts that the formatters return with fixed ones. One table runs
 * `parseAmountByType` once per row with a transaction, a type name and a coin, and a single test
 * covers the status, the duration and the token id.
 */
import { expect, test } from 'vitest';
import { formatTokenId, parseAmountByType, parseTxStatus, transactionEstimatedTime } from './exchangeTransactions';

// On TRON, an integer token amount counts in base units and a fraction in whole tokens, so 1_500
// and 1.5 with precision 3 both give 1.5. For coin 2 nothing is scaled, and the ninth decimal is
// cut off instead of rounding to 0.12345679.
test.each<[Parameters<typeof parseAmountByType>, string]>([
  [[{ frozenBalance: 2_500_000 }, 'Freeze', 1], '2.5'],
  [[{ amount: 1_234_567, tokenId: '1' }, 'Transfer', 1], '1.234567'],
  [[{ amount: 1_500, tokenId: 'T1', precision: 3 }, 'Transfer Asset', 1], '1.5'],
  [[{ amount: 1.5, tokenId: 'T1', precision: 3 }, 'Swap', 1], '1.5'],
  [[{ amount: 0.123456789, precision: 8 }, 'Transfer', 2], '0.12345678'],
  [[{ votes: { a: { voteCount: 2 }, b: { voteCount: '3' } } }, 'Vote', 1], '5'],
  [[{ amount: 3_000_000, tokenId: '_' }, 'Exchange', 1], '3'],
  [[{ amount: 6, tokenPrice: 2 }, 'Participate', 1], '3'],
  [[{}, 'Create', 1], '0'],
])('the amount of %o is shown as %s', (transaction, text) => {
  expect(parseAmountByType(...transaction)).toBe(text);
});

test('the status, the estimated time and the token id of a transaction are converted to texts', () => {
  const statuses = [{ type: 8, swap: { status: 2 } }, { type: 31, success: true }, { type: 1, status: 2 }, { type: 1 }];
  expect(statuses.map(parseTxStatus)).toEqual(['Running', 'Success', 'unconfimed', '']);
  expect(transactionEstimatedTime(2, 3)).toBe('1-6 Hours');
  expect(transactionEstimatedTime(26, 1)).toBe('1-15 Minutes');
  const ids = ['_', '1002000', 'TBkuEXDawx2KhWvUK75rfkiJJF3wT7i4sv'];
  expect(ids.map(formatTokenId)).toEqual(['1', '1002000', 'TBkuE...7i4sv']);
});
