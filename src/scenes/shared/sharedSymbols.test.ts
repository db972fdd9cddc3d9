/*
 * Checks the labels for one list in which two symbols are shared, regardless of case, and a third
 * is unique.
 */
import { COIN } from '@wallet-sdk/coins';
import { expect, test } from 'vitest';
import { chainsOfSharedSymbols } from './sharedSymbols';

test('only coins that share their symbol with another coin get a label of their chain', () => {
  const coins = [
    { id: 'a', abbr: 'USDT', family: COIN.TRX },
    { id: 'b', abbr: 'usdt', family: COIN.ETH },
    { id: 'c', abbr: '', name: 'USDT', family: COIN.BSC },
    { id: '2', abbr: 'BTC', family: COIN.BTC },
    { id: String(COIN.BNB), abbr: 'BNB', family: COIN.BNB },
    { id: String(COIN.BSC), abbr: 'BNB', family: COIN.BSC },
  ];
  // BTC is counted once, so it has no entry. Both BNB coins have their family as `id` and get a
  // token standard.
  expect(Object.fromEntries(chainsOfSharedSymbols(coins))).toEqual({
    a: 'TRX',
    b: 'ETH',
    c: 'BSC',
    [COIN.BNB]: 'BEP2',
    [COIN.BSC]: 'BEP20',
  });
});
