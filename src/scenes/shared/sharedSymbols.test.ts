import { COIN } from '@wallet-sdk/coins';
import { expect, test } from 'vitest';
import { chainsToTell } from './sharedSymbols';

test('coins with the same symbol tell their chain, others need not', () => {
  const coins = [
    { id: 'a', abbr: 'USDT', family: COIN.TRX },
    { id: 'b', abbr: 'usdt', family: COIN.ETH },
    { id: 'c', abbr: '', name: 'USDT', family: COIN.BSC },
    { id: '2', abbr: 'BTC', family: COIN.BTC },
  ];
  expect(Object.fromEntries(chainsToTell(coins))).toEqual({ a: 'TRX', b: 'ETH', c: 'BSC' });
});
