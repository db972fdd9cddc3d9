/** Creates the client of each coin's chain. */
import { createBnbChain } from './bnb/index.ts';
import type { Chain, ChainContext } from './chain.ts';
import { byCoin, COIN, type CoinId, chainFacts, type Ticker, tickerOf } from './coins.ts';
import { createEvmChain } from './evm/index.ts';
import type { JsonRequest } from './http.ts';
import { createTronChain } from './tron/index.ts';
import type { NodeAddresses } from './types.ts';
import { createUtxoChain } from './utxo/index.ts';
import { createXrpChain } from './xrp/index.ts';

/**
 * `trackerOf` returns the object that `createTracker` in broadcast.ts has created for an address: it tracks the
 * transactions sent from there.
 */
export function createChains(
  nodes: NodeAddresses,
  request: JsonRequest,
  trackerOf: (coin: CoinId, address: string) => Pick<ChainContext, 'sent' | 'lost'>,
) {
  const context = (coin: CoinId): ChainContext => ({
    node: nodes[tickerOf(coin) as Ticker],
    request,
    sent: (address) => trackerOf(coin, address).sent(address),
    lost: (address) => trackerOf(coin, address).lost(address),
  });
  const tron = createTronChain(context(COIN.TRX));
  function create(coin: CoinId): Chain {
    const { id, kind } = chainFacts(coin);
    switch (kind) {
      case 'tron':
        return tron;
      case 'utxo':
        return createUtxoChain(id, context(id));
      case 'evm':
        return createEvmChain(id, context(id));
      case 'xrp':
        return createXrpChain(context(id));
      case 'bnb':
        return createBnbChain(context(id));
    }
  }
  return { ...byCoin((ticker) => create(COIN[ticker])), [COIN.TRX]: tron };
}
