/** The client of each coin's chain. */
import { createBnbChain } from './bnb/index.ts';
import type { Chain, ChainContext, SignedTransaction } from './chain.ts';
import { COIN, type CoinId, type Ticker } from './coins.ts';
import { createEvmChain } from './evm/index.ts';
import type { JsonRequest } from './http.ts';
import { createTronChain, type TronChain } from './tron/index.ts';
import type { NodeAddresses } from './types.ts';
import { createUtxoChain } from './utxo/index.ts';
import { createXrpChain } from './xrp/index.ts';

/** `sent` answers what an address of a coin handed over in the last minutes. */
export function createChains(
  nodes: NodeAddresses,
  request: JsonRequest,
  sent: (coin: CoinId, address: string) => readonly SignedTransaction[],
) {
  const context = (ticker: Ticker): ChainContext => ({
    node: nodes[ticker],
    request,
    sent: (address) => sent(COIN[ticker], address),
  });
  return {
    [COIN.TRX]: createTronChain(context('TRX')),
    [COIN.BTC]: createUtxoChain(COIN.BTC, context('BTC')),
    [COIN.ETH]: createEvmChain(COIN.ETH, context('ETH')),
    [COIN.XRP]: createXrpChain(context('XRP')),
    [COIN.LTC]: createUtxoChain(COIN.LTC, context('LTC')),
    [COIN.DASH]: createUtxoChain(COIN.DASH, context('DASH')),
    [COIN.DOGE]: createUtxoChain(COIN.DOGE, context('DOGE')),
    [COIN.DGB]: createUtxoChain(COIN.DGB, context('DGB')),
    [COIN.BNB]: createBnbChain(context('BNB')),
    [COIN.BCH]: createUtxoChain(COIN.BCH, context('BCH')),
    [COIN.BSC]: createEvmChain(COIN.BSC, context('BSC')),
  } satisfies Record<CoinId, Chain> as Record<CoinId, Chain> & { [COIN.TRX]: TronChain };
}
