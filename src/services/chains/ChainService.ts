/** Gives all chains the same interface: `new ChainService(coin)` picks the service of the coin's chain. */
import { type ChainKind, type COIN, type CoinId, kindOf } from '@wallet-sdk/coins';
import type { BaseChainService } from './BaseChainService';
import { BinanceChainService } from './BinanceChainService';
import { EthereumService } from './EthereumService';
import { RippleService } from './RippleService';
import { TronService } from './TronService';
import { UtxoService } from './UtxoService';

const SERVICES: { [Kind in ChainKind]: new (family: CoinId<Kind>) => BaseChainService } = {
  tron: TronService,
  utxo: UtxoService,
  evm: EthereumService,
  xrp: RippleService,
  bnb: BinanceChainService,
};

const BOUND_METHODS = [
  'balance',
  'assets',
  'freeze',
  'votes',
  'transactions',
  'parseTransactionsToUI',
  'buildAndSignTransaction',
  'signAndBroadcast',
  'calcFee',
  'submitVotes',
  'submitWithdraw',
  'submitFreeze',
  'submitUnfreeze',
  'staking',
  'stakingInfo',
  'stakingBalance',
  'totalNetworkStaking',
  'stakingWithdraw',
  'stakingClaim',
  'stakingUnfreeze',
  'isAccountInitialized',
  'getZelPrices',
  'getAccountBasicInfo',
] as const;

type Operations<Service extends BaseChainService> = Pick<Service, (typeof BOUND_METHODS)[number]>;

export type ChainService = Operations<BaseChainService>;

class ServiceOfFamily {
  readonly _bindMethods = BOUND_METHODS;
  readonly _instance: BaseChainService;

  constructor(family: CoinId) {
    const kind = kindOf(family);
    if (!kind) throw new Error(`${family} typeof ${typeof family} not found`);
    const Service = SERVICES[kind] as new (family: CoinId) => BaseChainService;
    this._instance = new Service(family);
    for (const name of BOUND_METHODS) Object.assign(this, { [name]: this._instance[name].bind(this._instance) });
  }
}

/**
 * The services are stateless, so callers create a new one for each use. The type for TRON is more exact, because only
 * TRON's service supports staking, votes and frozen TRX.
 */
export const ChainService = ServiceOfFamily as unknown as {
  new (family: typeof COIN.TRX): Operations<TronService>;
  new (family: CoinId): ChainService;
};
