/** The coins of the pickers: which one comes first, which are offered, and in which order. */
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { ALL_COINS, type CoinEntry, isCoin } from '@/store/slices/selectAccounts';
import { holdsText, wordsOf } from '../shared/assetSearch';
import type { SelectAccountsOptions } from './selectAccountsOptions';

type Coins = readonly CoinEntry[];

/** The wallet's browser signs for these chains only. */
export const isBrowserCoin = (id?: string) => id === String(COIN.TRX) || id === String(COIN.ETH);

export interface Choice {
  family: CoinId;
  assetId: string;
}

/** Whose accounts a chooser lists when it opens, and of what it tells their balance. */
export function firstChoice(
  { allowedFamily, assetId, isSwap, item, isBrowser }: SelectAccountsOptions,
  selectedFamily: CoinId,
  selectedId?: string,
): Choice {
  if (isSwap && item && assetId) return { family: item.family, assetId };
  // The browser follows the selection as far as it can.
  if (isBrowser && !isBrowserCoin(selectedId)) return { family: COIN.TRX, assetId: assetId ?? String(COIN.TRX) };
  const family = allowedFamily ?? selectedFamily;
  return { family, assetId: (!isBrowser && assetId) || selectedId || String(family) };
}

export const findCoins = (coins: Coins, text: string) =>
  coins.filter(isCoin).filter((coin) => holdsText(wordsOf(coin), text));

/** That coin first, behind the tile for all. */
export function bringForward(coins: Coins, coinId: string): Coins {
  const isFirst = ({ id }: CoinEntry) => id === coinId || id === ALL_COINS.id;
  return [...coins.filter(isFirst), ...coins.filter((coin) => !isFirst(coin))];
}

interface BlankCell {
  id: string;
  name: string;
  empty: true;
}

/** Fills the last row of a grid of `n` columns with blank cells; behind a full row stands a blank one. */
export function createRows<Entry>(list: readonly Entry[], n: number): (Entry | BlankCell)[] {
  const used = list.length % n;
  const blanks = Array.from({ length: n - used }, (_, index): BlankCell => {
    const id = `empty-${used + index}`;
    return { id, name: id, empty: true };
  });
  return [...list, ...blanks];
}
