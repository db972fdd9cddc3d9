/** The swap back end: pairs and their prices, deposit addresses, network fees, and the swaps themselves. */
import { payments } from 'bitcoinjs-lib';
import { getAddress } from 'ethers';
import { encodeAccountID } from 'ripple-address-codec';
import { utils } from 'tronweb';
import type { KeyPair, KeyPairPrice } from '../src/services/api/ApiClient.ts';
import { COIN, type Ticker } from '../wallet-sdk/coins.ts';
import { toAddress as toBnbAddress } from './chains/bnbTransfer.ts';
import type { Chains } from './chains/index.ts';
import { TOKENS } from './chains/tokens.ts';
import { toAddress, UTXO_COINS } from './chains/utxoCoins.ts';
import { BASE_RESERVE } from './chains/xrpLedger.ts';
import type { Exchange, SwapOrder } from './exchange.ts';
import { FEES } from './fees.ts';
import { createGraphql } from './graphql.ts';
import { ASSETS, type Asset, findAsset } from './market/assets.ts';
import type { Market } from './market/market.ts';
import { type BackEnd, Reply, type SandboxWorld } from './types.ts';

// --- Pairs and prices ---

const SPREAD = 0.005;
/** The smallest and the largest amount of one swap, in dollars. */
const MIN_DOLLARS = 10;
/**
 * Also the limit of the last tier, so that the tiers cover every amount up to the maximum.
 */
const MAX_DOLLARS = 50_000;
/** The provider's fees in dollars. Each fee applies to swaps of up to `amount` dollars. */
const TIERS: [amount: number, fee: number][] = [
  [1000, 1],
  [10_000, 2.5],
  [MAX_DOLLARS, 6],
];

/** Assets that can be swapped: those that exist on the sandbox's chains. */
const TRADED = ASSETS.filter(({ id, coin, standard }) => !standard || TOKENS[coin]?.some((token) => token.id === id));

/**
 * Tokens go by their own id, because several can share one `coin`. A chain's own coin goes by its
 * ticker.
 */
const idOf = ({ id, coin, standard }: Asset) => (standard ? id : coin);

const toPair = (market: Market, base: Asset, quote: Asset): KeyPair => ({
  baseTokenId: idOf(base),
  base: base.symbol,
  baseFamily: base.coin,
  basePrecision: base.decimals,
  quoteTokenId: idOf(quote),
  quote: quote.symbol,
  quoteFamily: quote.coin,
  quotePrecision: quote.decimals,
  isActive: true,
  baseVolumeUsd: market.volume(base.symbol),
  quoteVolumeUsd: market.volume(quote.symbol),
});

/**
 * Prices are in units of `quote` for one `base`. With a base of 2 dollars and a quote of 1 dollar,
 * the price is 2 × 0.995 = 1.99, the limits are 5 and 25,000 base, and the fee of the first tier
 * is 1 quote.
 */
function priceOf(market: Market, base: Asset, quote: Asset): KeyPairPrice {
  const paid = market.price(base.symbol);
  const received = market.price(quote.symbol);
  // Rounds to three significant digits, so a limit can be slightly off its dollar value: at a
  // price of 60,000, 10 dollars become 0.000167, which is worth 10.02.
  const inBase = (dollars: number) => Number((dollars / paid).toPrecision(3));
  return {
    direction: 'SELL',
    priceWithSpread: (paid / received) * (1 - SPREAD),
    basePrecision: Math.min(base.decimals, 8),
    minAmount: inBase(MIN_DOLLARS),
    maxAmount: inBase(MAX_DOLLARS),
    providerTiers: TIERS.map(([amount, fee]) => ({ baseAmount: inBase(amount), quoteFee: fee / received })),
    zelPriceWithSpread: paid / market.price('ZEL'),
    usdPrice: paid,
  };
}

export const createSwapPrices = (market: Market): BackEnd => ({
  prefix: '/swap-prices',
  routes: {
    'POST /': ({ body }) => {
      const { baseTokenId, quoteTokenId } = body as { baseTokenId?: string; quoteTokenId?: string };
      if (!baseTokenId || !quoteTokenId) {
        // Lists both directions of each pair, so n assets give n × (n − 1) entries.
        return TRADED.flatMap((base) =>
          TRADED.filter((quote) => quote !== base).map((quote) => toPair(market, base, quote)),
        );
      }
      const base = findAsset(baseTokenId);
      const quote = findAsset(quoteTokenId);
      // A single price is wrapped in an array too, so both kinds of successful request return a
      // list.
      return base && quote ? [priceOf(market, base, quote)] : new Reply(400, { error: 'Unknown pair' });
    },
  },
});

// --- Deposits and fees ---

function addressOf(coin: Ticker, hash: Uint8Array): string {
  // `hash` has 20 bytes, which each chain writes in its own way.
  const hex = Buffer.from(hash).toString('hex');
  if (coin === 'TRX') return utils.address.fromHex(`41${hex}`);
  if (coin === 'XRP') return encodeAccountID(hash);
  if (coin === 'BNB') return toBnbAddress(hash);
  if (coin === 'ETH' || coin === 'BSC') return getAddress(`0x${hex}`);
  // The coins left here are those of UTXO_COINS. Their address is derived from an output script
  // that pays to the hash.
  return toAddress(UTXO_COINS[coin], payments.p2pkh({ hash }).output as Uint8Array) ?? '';
}

const SCHEMA = `
  type Address { network: String! address: String! }
  type Status { addresses: [Address!]! }
  type Fee { low: Float! standard: Float! high: Float! }
  type Query { status: Status estimatedFee(coin: String!): Fee }
  scalar Any
  input SourceProfileInput { device: String appVersion: String coreVersion: String os: String }
  input TxPayloadInput {
    Address: String Coin: Int TxID: String RawTX: String Signature: String Specific: Any Result: Boolean ResultMessage: String
  }
  type Swap { executionId: String hash: String ruxFeeHash: String broadcastId: String }
  type Mutation {
    runSwap(
      quoteAddress: String! base: String! quote: String! baseTokenId: String quoteTokenId: String baseFamily: String
      quoteFamily: String baseAddress: String! deviceId: String! sourceProfile: SourceProfileInput
      txPayload: TxPayloadInput feeTxPayload: TxPayloadInput quoteTag: String
    ): Swap
  }`;

type SwapRequest = Pick<SwapOrder, 'quoteAddress' | 'txPayload' | 'feeTxPayload'> &
  Record<'baseTokenId' | 'quoteTokenId', string> &
  Record<'baseFamily' | 'quoteFamily', Ticker>;

/**
 * The deposit addresses are drawn once, at creation, and stay the same as long as the back end
 * exists.
 */
export function createSwap(world: SandboxWorld, chains: Chains, market: Market, exchange: Exchange): BackEnd {
  // The same seed gives the same addresses. Each network takes the next 20 numbers in the order of
  // COIN, so a coin inserted there changes the addresses of all coins after it.
  const random = world.random('deposits');
  const bytes = () => Uint8Array.from({ length: 20 }, () => Math.floor(random() * 256));
  const addresses = (Object.keys(COIN) as Ticker[]).map((network) => ({
    network,
    address: addressOf(network, bytes()),
  }));
  for (const { network, address } of addresses) {
    // The XRP Ledger refuses payments below the reserve to an address that has no account yet. Funding the deposit
    // address creates its account, so that small deposits arrive.
    if (network === 'XRP') chains.fund(network, address, BASE_RESERVE);
  }
  return createGraphql('/graphql/swap', SCHEMA, {
    status: { addresses },
    estimatedFee: ({ coin }: { coin: Ticker }) => FEES[coin],
    runSwap({ baseTokenId, baseFamily, quoteTokenId, quoteFamily, ...transfers }: SwapRequest) {
      const base = findAsset(baseTokenId, baseFamily);
      const quote = findAsset(quoteTokenId, quoteFamily);
      if (!base || !quote) throw new Error('Unknown pair');
      // `base` and `quote` have to follow the spread: the mutation has arguments of the same names
      // that hold strings, and the assets must replace them. The exchange gets the price as it is
      // at this moment.
      return { broadcastId: exchange.run({ ...transfers, base, quote }, addresses, priceOf(market, base, quote)) };
    },
  });
}
