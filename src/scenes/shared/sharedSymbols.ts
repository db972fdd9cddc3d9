import { type CoinId, tickerOf } from '@wallet-sdk/coins';
import type { CoinEntry } from '@/store/slices/selectAccounts';
import { getBadgeLabel } from '@/utils/assets';

const symbolOf = ({ abbr, name = '' }: CoinEntry) => (abbr || name).toUpperCase();

/**
 * Returns a label for a coin's chain. Usually, this is the ticker of the chain's own coin, such as ETH. If `id` is that
 * coin itself, the ticker would only repeat its symbol. The label is then the token standard, such as BEP20, if there
 * is one.
 */
const chainOf = (family: CoinId, id: string) =>
  (id === String(family) && getBadgeLabel(family, id)) || tickerOf(family) || '';

/**
 * Returns a label of the chain for each coin whose symbol is used by several coins. The key is the coin's id. Screens
 * show the label beside the symbol, because money that is sent to an address on the wrong chain is lost.
 */
export function chainsOfSharedSymbols(coins: readonly CoinEntry[]): ReadonlyMap<string, string> {
  const counts = new Map<string, number>();
  for (const coin of coins) counts.set(symbolOf(coin), (counts.get(symbolOf(coin)) ?? 0) + 1);
  const shared = coins.filter((coin) => (counts.get(symbolOf(coin)) ?? 0) > 1);
  return new Map(shared.map(({ id, family }) => [id, chainOf(Number(family) as CoinId, id)]));
}
