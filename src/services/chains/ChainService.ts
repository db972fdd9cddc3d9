/** One way to every chain: picks the service of a coin. */
import { COIN, type CoinId } from '@wallet-sdk/coins';
import type { BaseChainService } from './BaseChainService';
import { BinanceChainService } from './BinanceChainService';
import { EthereumService } from './EthereumService';
import { RippleService } from './RippleService';
import { TronService } from './TronService';
import { UtxoService } from './UtxoService';

const SERVICES: Partial<Record<number, new (family: CoinId) => BaseChainService>> = {
  [COIN.TRX]: TronService,
  [COIN.BTC]: UtxoService,
  [COIN.ETH]: EthereumService,
  [COIN.XRP]: RippleService,
  [COIN.LTC]: UtxoService,
  [COIN.DASH]: UtxoService,
  [COIN.DOGE]: UtxoService,
  [COIN.DGB]: UtxoService,
  [COIN.BNB]: BinanceChainService,
  [COIN.BCH]: UtxoService,
  [COIN.BSC]: EthereumService,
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

  constructor(family: number) {
    const Service = SERVICES[family];
    if (!Service) throw new Error(`${family} typeof ${typeof family} not found`);
    this._instance = new Service(family as CoinId);
    for (const name of BOUND_METHODS) Object.assign(this, { [name]: this._instance[name].bind(this._instance) });
  }
}

/** Made afresh for each use; it keeps nothing. TRON's answers more than the others', and its type says so. */
export const ChainService = ServiceOfFamily as unknown as {
  new (family: typeof COIN.TRX): Operations<TronService>;
  new (family: number): ChainService;
};
