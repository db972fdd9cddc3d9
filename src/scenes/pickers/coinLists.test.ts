/*
 * Checks the rules for coin lists with plain data, without a store or a screen. The cases cover
 * the padding of a grid, the place of a chosen coin and the chain and asset with which a picker
 * opens.
 */
import { COIN } from '@wallet-sdk/coins';
import { expect, test } from 'vitest';
import { bringForward, createRows, firstChoice } from './coinLists';

// The blank ids continue from the number of used cells in the last row: 9 coins leave one used
// cell, so the blanks start at 1.
test.each([
  [9, ['empty-1', 'empty-2', 'empty-3']],
  [8, ['empty-0', 'empty-1', 'empty-2', 'empty-3']],
  [0, ['empty-0', 'empty-1', 'empty-2', 'empty-3']],
])('a grid of four columns with %i coins ends with blank cells', (count, blanks) => {
  const coins = Array.from({ length: count }, (_, index) => ({ id: String(index) }));
  expect(createRows(coins, 4).slice(count)).toEqual(blanks.map((id) => ({ id, name: id, empty: true })));
});

test('a coin that was chosen in the grid moves to the front, right behind the entry for all coins', () => {
  // `0` is the id of the entry for all coins, which has to stay first.
  const coins = ['0', '1', '2', '3'].map((id) => ({ id, abbr: id, family: COIN.TRX }));
  expect(bringForward(coins, '2').map(({ id }) => id)).toEqual(['0', '2', '1', '3']);
});

/**
 * Chain and asset id selected in the wallet, in the order in which the last test unpacks them.
 */
const BITCOIN = [2, '2'] as const;
test.each([
  ['a token to pay with', { allowedFamily: 1, assetId: 'T1' }, BITCOIN, [1, 'T1']],
  ['no options', {}, BITCOIN, [2, '2']],
  [
    'the browser while Bitcoin is selected, which is not available there',
    { isBrowser: true, assetId: '1' },
    BITCOIN,
    [1, '1'],
  ],
  ['the browser while ETH is selected', { isBrowser: true, assetId: '1' }, [3, '3'], [3, '3']],
  [
    'the fee of a swap, which is paid on TRON',
    { isSwap: true, item: { family: 1 }, assetId: 'T1' },
    BITCOIN,
    [1, 'T1'],
  ],
] as const)(
  'an account chooser opens with the right chain and asset for %s',
  (_, options, [family, id], [shownFamily, shownId]) => {
    expect(firstChoice(options, family, id)).toEqual({ family: shownFamily, assetId: shownId });
  },
);
