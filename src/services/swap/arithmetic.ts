/**
 * Calculates the amounts and fees of swaps. Amounts are in display units. A price is the amount received for one unit
 * paid.
 */
import { COIN, type CoinId, tickerOf, toChecksumAddress } from '@wallet-sdk';
import { BigNumber } from 'bignumber.js';
import { NO_FAMILY, SWAP_MAX_PRECISION } from '@/config/constants';
import { logError } from '@/config/logging';
import { type Amount, formatNumber } from '@/utils/amounts';
import { TokenIcons } from '@/utils/tokenIcons';
import type { KeyPair, KeyPairPrice } from '../api/ApiClient';
import type { VipTier } from './vipTiers';

/**
 * A fixed fee of the swap provider, in the asset received. It applies to payments up to `baseAmount`. Lists of tiers
 * are sorted by that amount.
 */
export type ProviderTier = KeyPairPrice['providerTiers'][number];

export interface SwapFormAsset {
  /** A coin's id as text, or a token's id. */
  assetId: string;
  name: string;
  abbr: string;
  icon: string;
  precision: number;
  family: CoinId;
}

/** One side of the swap form: the asset that the user pays, or the one received. */
export interface SwapForm {
  /** The balance that can be spent. Only used for the asset that the user pays. */
  available: string;
  amount: string;
  selectedAsset: SwapFormAsset;
}

/** A pair of assets, with the names that the swap back ends use for them. */
export type SwapPairInfo = Pick<
  KeyPair,
  'baseTokenId' | 'quoteTokenId' | 'baseFamily' | 'quoteFamily' | 'base' | 'quote'
>;

// --- Amounts ---

const divided = (amount: Amount, price: Amount) =>
  new BigNumber(price).gt(0) ? new BigNumber(amount).div(price) : new BigNumber(0);

/** Returns the provider's fee for an amount paid. The fee is in the asset received. @public */
export function getProvierTierByAmount(amount: Amount, tiers: readonly ProviderTier[]): string {
  const tier = tiers.find(({ baseAmount }) => new BigNumber(baseAmount).gte(amount)) ?? tiers.at(-1);
  return new BigNumber(tier?.quoteFee ?? 0).toString();
}

/** Like `getProvierTierByAmount`, but for an amount paid that doesn't include the fee yet. @public */
export function getProvierTierByAmountQuote(amount: Amount, price: Amount, tiers: readonly ProviderTier[]): string {
  const tier =
    tiers.find(({ baseAmount, quoteFee }, index) => {
      const nextFee = tiers[index + 1]?.quoteFee ?? quoteFee;
      return new BigNumber(baseAmount).minus(divided(nextFee, price)).gte(amount);
    }) ?? tiers.at(-1);
  return new BigNumber(tier?.quoteFee ?? 0).toString();
}

/**
 * Returns the amount received for an amount paid. Negative if the provider's fee is higher than the converted amount.
 */
export function getYouGetAmount(amount: Amount, price: Amount, tiers: readonly ProviderTier[]): string {
  const gross = new BigNumber(price).gt(0) ? new BigNumber(amount).times(price) : new BigNumber(0);
  return gross.minus(getProvierTierByAmount(amount, tiers)).toFixed();
}

export function getYouPayAmount(amount: Amount, price: Amount, tiers: readonly ProviderTier[]): string {
  const base = divided(amount, price);
  return base.plus(divided(getProvierTierByAmountQuote(base, price, tiers), price)).toFixed();
}

/** Returns how many decimals an amount in the swap form may have. */
export const getMaxPrecision = (precision: number | string) => Math.min(Number(precision), SWAP_MAX_PRECISION);

/** Rounds a calculated amount down to the decimals that the swap form allows. Returns "0" for a negative amount. */
export function cutAmount(amount: Amount, precision: number): string {
  const decimal = new BigNumber(amount);
  return decimal.gt(0) ? decimal.decimalPlaces(getMaxPrecision(precision), BigNumber.ROUND_DOWN).toFixed() : '0';
}

// --- The exchange's fee ---

type Fees = Pick<VipTier, 'fee' | 'feeWithDiscount'>;

/** Returns the fee in ZEL. `zelPrice` is the price in ZEL of one unit of the asset paid. @public */
export const getSwapTokenFeeAmount = (amount: Amount, { feeWithDiscount }: Fees, zelPrice: Amount) =>
  new BigNumber(feeWithDiscount).times(amount).times(zelPrice).toFixed();

/** Returns the exchange's fee. It is in ZEL if `inZel` is true, otherwise in the asset paid. */
export function getCvFee(amount: Amount, tier: Fees, zelPrice: Amount, inZel: boolean, isFree: boolean): string {
  if (isFree) return '0';
  return inZel ? getSwapTokenFeeAmount(amount, tier, zelPrice) : new BigNumber(tier.fee).times(amount).toFixed();
}

// --- Texts ---

const shorten = (value: BigNumber, unit: number, decimals: number) =>
  value.div(unit).toFixed(decimals, BigNumber.ROUND_DOWN);

export function swapShortNumberFormat(value: Amount, decimals: number): string {
  const decimal = new BigNumber(value);
  if (decimal.lt(9999)) return formatNumber(decimal, false, decimals);
  if (decimal.lt(1e6)) return `${shorten(decimal, 1e3, decimals)}K`;
  if (decimal.lt(1e9)) return `${shorten(decimal, 1e6, decimals)}M`;
  if (decimal.lt(1e12)) return `${shorten(decimal, 1e9, decimals)}B`;
  return '1T+';
}

export const formatAmount = (value: Amount, decimals: number) =>
  new BigNumber(value).gte(1e9) ? swapShortNumberFormat(value, 2) : formatNumber(value, false, decimals);

// --- Pairs ---

/** Returns whether a pair is RUX to ZEL. A contract on TRON swaps this pair, without a fee. */
export const isRuxZel = (base: string, quote: string) => `${base}-${quote}` === 'RUX-ZEL';

function tokenIdOf({ assetId, family }: SwapFormAsset): string {
  if (assetId === String(family)) return tickerOf(family) ?? assetId;
  return TokenIcons.isEthBased(family) ? toChecksumAddress(assetId) : assetId;
}

export function getSwapBaseQuoteInfo(
  { selectedAsset: paid }: Pick<SwapForm, 'selectedAsset'>,
  { selectedAsset: received }: Pick<SwapForm, 'selectedAsset'>,
): SwapPairInfo | undefined {
  try {
    const baseFamily = tickerOf(paid.family);
    const quoteFamily = tickerOf(received.family);
    if (!baseFamily || !quoteFamily) return;
    return {
      baseTokenId: tokenIdOf(paid),
      quoteTokenId: tokenIdOf(received),
      baseFamily,
      quoteFamily,
      base: paid.abbr,
      quote: received.abbr,
    };
  } catch (error) {
    logError('pe_get_swap_base_quote_info', error);
  }
}

export const NO_ASSET: SwapFormAsset = {
  assetId: '',
  name: '',
  abbr: '',
  icon: '',
  precision: 0,
  family: NO_FAMILY as CoinId,
};

/** The asset that is selected when the swap form opens. */
export const DEFAULT_ASSET: SwapFormAsset = {
  assetId: String(COIN.BTC),
  name: 'BTC',
  abbr: 'BTC',
  precision: 8,
  family: COIN.BTC,
  icon: TokenIcons.getTokenIcon({ family: COIN.BTC }),
};
