/** The client of each coin's chain. */
import { createBnbChain } from './bnb/index.ts';
import type { Chain, ChainContext } from './chain.ts';
import { COIN, type CoinId } from './coins.ts';
import { createEvmChain } from './evm/index.ts';
import type { JsonRequest } from './http.ts';
import { createTronChain, type TronChain } from './tron/index.ts';
import type { NodeAddresses } from './types.ts';
import { createUtxoChain } from './utxo/index.ts';
import { createXrpChain } from './xrp/index.ts';

export function createChains(nodes: NodeAddresses, request: JsonRequest) {
  const context = (node: string): ChainContext => ({ node, request });
  return {
    [COIN.TRX]: createTronChain(context(nodes.TRX)),
    [COIN.BTC]: createUtxoChain(COIN.BTC, context(nodes.BTC)),
    [COIN.ETH]: createEvmChain(COIN.ETH, context(nodes.ETH)),
    [COIN.XRP]: createXrpChain(context(nodes.XRP)),
    [COIN.LTC]: createUtxoChain(COIN.LTC, context(nodes.LTC)),
    [COIN.DASH]: createUtxoChain(COIN.DASH, context(nodes.DASH)),
    [COIN.DOGE]: createUtxoChain(COIN.DOGE, context(nodes.DOGE)),
    [COIN.DGB]: createUtxoChain(COIN.DGB, context(nodes.DGB)),
    [COIN.BNB]: createBnbChain(context(nodes.BNB)),
    [COIN.BCH]: createUtxoChain(COIN.BCH, context(nodes.BCH)),
    [COIN.BSC]: createEvmChain(COIN.BSC, context(nodes.BSC)),
  } satisfies Record<CoinId, Chain> as Record<CoinId, Chain> & { [COIN.TRX]: TronChain };
}
