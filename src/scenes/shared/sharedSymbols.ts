import { type CoinId, tickerOf } from '@wallet-sdk/coins';
import type { CoinEntry } from '@/store/slices/selectAccounts';
import { getBadgeLabel } from '@/utils/assets';

const symbolOf = ({ abbr, name = '' }: CoinEntry) => (abbr || name).toUpperCase();

/** A chain's own coin may be called like the chain, which would tell nothing. */
const chainOf = (family: CoinId, id: string) =>
  (id === String(family) && getBadgeLabel(family, id)) || tickerOf(family) || '';

/**
 * The chain of each coin whose symbol another one has, too, by the coin's id. Who takes one for the other loses what is
 * sent there.
 */
export function chainsToTell(coins: readonly CoinEntry[]): ReadonlyMap<string, string> {
  const counts = new Map<string, number>();
  for (const coin of coins) counts.set(symbolOf(coin), (counts.get(symbolOf(coin)) ?? 0) + 1);
  const shared = coins.filter((coin) => (counts.get(symbolOf(coin)) ?? 0) > 1);
  return new Map(shared.map(({ id, family }) => [id, chainOf(Number(family) as CoinId, id)]));
}
