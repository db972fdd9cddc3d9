/*
 * Checks how one list of assets is sorted and grouped.
 */
import type { CoinId } from '@wallet-sdk/coins';
import { expect, test } from 'vitest';
import { assetSectionByFamily, mainAssets, orderAssets } from './assetOrder';

const row = (id: string, abbr: string, family: CoinId, amount: number, totalPrice: number) => ({
  id,
  abbr,
  family,
  amount,
  totalPrice,
});
/**
 * The ties are needed to show that sorting is stable: TRX and ZEL share an amount, ZEL and USDT a
 * total price, and two rows a ticker.
 */
const ROWS = [
  row('1', 'TRX', 1, 900, 90),
  row('T1', 'ZEL', 1, 900, 20),
  row('2', 'BTC', 2, 0.5, 30_000),
  row('0xa', 'USDT', 3, 20, 20),
  row('17', 'BNB', 17, 0, 0),
  row('26', 'BNB', 26, 4, 2000),
];
const idsOf = (rows: readonly { id: string }[]) => rows.map(({ id }) => id).join(' ');

// `AMOUNT` compares `totalPrice`, whereas `RELEVANCE` compares `amount`. An unknown order leaves
// the rows as they are.
test.each([
  ['NAME', '17 26 2 1 0xa T1'],
  ['AMOUNT', '2 26 1 T1 0xa 17'],
  ['RELEVANCE', '1 T1 0xa 26 2 17'],
  ['', '1 T1 2 0xa 17 26'],
])('assets are sorted by "%s", and equal rows keep their order', (order, ids) => {
  expect(idsOf(orderAssets(ROWS, order))).toBe(ids);
});

test('coins are listed first, starting with Bitcoin, and tokens are grouped by chain', () => {
  expect(idsOf(mainAssets(ROWS))).toBe('2 1 17 26');
  // Chains without tokens get no section, so BTC and BNB don't appear.
  expect(assetSectionByFamily(ROWS).map(({ title, data }) => `${title}: ${idsOf(data)}`)).toEqual([
    'TRON tokens: T1',
    'Ethereum tokens: 0xa',
  ]);
});
