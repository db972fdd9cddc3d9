/** Creates the client of each coin's chain. */
import { createBnbChain } from './bnb/index.ts';
import type { Chain, ChainContext } from './chain.ts';
import { byCoin, CHAINS, COIN, type CoinId, type Ticker } from './coins.ts';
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
  // Creating a context doesn't call `trackerOf` yet. The tracker is looked up at each call of
  // `sent` or `lost`.
  const context = (ticker: Ticker): ChainContext => ({
    node: nodes[ticker],
    request,
    sent: (address) => trackerOf(COIN[ticker], address).sent(address),
    lost: (address) => trackerOf(COIN[ticker], address).lost(address),
  });
  const tron = createTronChain(context('TRX'));
  function create(ticker: Ticker): Chain {
    const { id, kind } = CHAINS[ticker];
    // `id` and `kind` come from the same entry of `CHAINS`, so each case also narrows `id`: under
    // 'utxo' it can't be the id of an EVM coin.
    switch (kind) {
      case 'tron':
        return tron;
      case 'utxo':
        return createUtxoChain(id, context(ticker));
      case 'evm':
        return createEvmChain(id, context(ticker));
      case 'xrp':
        return createXrpChain(context(ticker));
      case 'bnb':
        return createBnbChain(context(ticker));
    }
  }
  // `create` returns the general type `Chain`, which hides whatever else the TRON client offers.
  // Setting the entry again keeps that client's own type for callers. It is the same object, so
  // TRON still has a single client.
  return { ...byCoin(create), [COIN.TRX]: tron };
}
