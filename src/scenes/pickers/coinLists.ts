/** Rules for the coins in account pickers: which are offered, in which order, and which is selected initially. */
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { ALL_COINS, type CoinEntry, isCoin } from '@/store/slices/selectAccounts';
import { matchesSearch, searchTermsOf } from '../shared/assetSearch';
import type { SelectAccountsOptions } from './selectAccountsOptions';

type Coins = readonly CoinEntry[];

/** Returns whether the wallet's browser can sign transactions on this coin's chain. */
export const isBrowserCoin = (id?: string) => id === String(COIN.TRX) || id === String(COIN.ETH);

export interface Choice {
  family: CoinId;
  assetId: string;
}

/**
 * Returns the initial selection of an account picker: the chain whose accounts it lists, and the asset whose balances
 * it shows.
 */
export function firstChoice(
  { allowedFamily, assetId, isSwap, item, isBrowser }: SelectAccountsOptions,
  selectedFamily: CoinId,
  selectedId?: string,
): Choice {
  if (isSwap && item && assetId) return { family: item.family, assetId };
  // In the wallet's browser, the accounts of the selected chain are listed if the browser supports that chain,
  // otherwise those of TRON.
  if (isBrowser && !isBrowserCoin(selectedId)) return { family: COIN.TRX, assetId: assetId ?? String(COIN.TRX) };
  const family = allowedFamily ?? selectedFamily;
  return { family, assetId: (!isBrowser && assetId) || selectedId || String(family) };
}

export const findCoins = (coins: Coins, text: string) =>
  coins.filter(isCoin).filter((coin) => matchesSearch(searchTermsOf(coin), text));

/** Moves a coin to the front, right behind the entry that stands for all coins. */
export function bringForward(coins: Coins, coinId: string): Coins {
  const isFirst = ({ id }: CoinEntry) => id === coinId || id === ALL_COINS.id;
  return [...coins.filter(isFirst), ...coins.filter((coin) => !isFirst(coin))];
}

interface BlankCell {
  id: string;
  name: string;
  empty: true;
}

/** Fills the last row of a grid with `n` columns with blank cells. If the last row is full, a blank row is added. */
export function createRows<Entry>(list: readonly Entry[], n: number): (Entry | BlankCell)[] {
  const used = list.length % n;
  const blanks = Array.from({ length: n - used }, (_, index): BlankCell => {
    const id = `empty-${used + index}`;
    return { id, name: id, empty: true };
  });
  return [...list, ...blanks];
}
