/** What a swap gives and costs. Amounts are in display units; prices are what one unit paid buys. */
import { COIN, type CoinId, type Ticker, tickerOf, toChecksumAddress } from '@wallet-sdk';
import { BigNumber } from 'bignumber.js';
import { NO_FAMILY, SWAP_MAX_PRECISION } from '@/config/constants';
import { logError } from '@/config/logging';
import { type Amount, formatNumber } from '@/utils/amounts';
import { TokenIcons } from '@/utils/tokenIcons';
import type { KeyPair, KeyPairPrice } from '../api/ApiClient';
import type { VipTier } from './vipTiers';

/** The provider's fixed fee in the asset received, up to an amount paid; the bounds rise. */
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

/** One side of a swap. */
export interface SwapForm {
  /** What can be spent; of the asset paid. */
  available: string;
  amount: string;
  selectedAsset: SwapFormAsset;
}

/** A pair as the swap back ends name it. */
export type SwapPairInfo = Pick<
  KeyPair,
  'baseTokenId' | 'quoteTokenId' | 'baseFamily' | 'quoteFamily' | 'base' | 'quote'
>;

// --- Amounts ---

const divided = (amount: Amount, price: Amount) =>
  new BigNumber(price).gt(0) ? new BigNumber(amount).div(price) : new BigNumber(0);

/** In the asset received. @public */
export function getProvierTierByAmount(amount: Amount, tiers: readonly ProviderTier[]): string {
  const tier = tiers.find(({ baseAmount }) => new BigNumber(baseAmount).gte(amount)) ?? tiers.at(-1);
  return new BigNumber(tier?.quoteFee ?? 0).toString();
}

/** The same for an amount paid that the fee still has to be added to. @public */
export function getProvierTierByAmountQuote(amount: Amount, price: Amount, tiers: readonly ProviderTier[]): string {
  const tier =
    tiers.find(({ baseAmount, quoteFee }, index) => {
      const nextFee = tiers[index + 1]?.quoteFee ?? quoteFee;
      return new BigNumber(baseAmount).minus(divided(nextFee, price)).gte(amount);
    }) ?? tiers.at(-1);
  return new BigNumber(tier?.quoteFee ?? 0).toString();
}

/** Negative when the provider's fee is more than that. */
export function getYouGetAmount(amount: Amount, price: Amount, tiers: readonly ProviderTier[]): string {
  const gross = new BigNumber(price).gt(0) ? new BigNumber(amount).times(price) : new BigNumber(0);
  return gross.minus(getProvierTierByAmount(amount, tiers)).toFixed();
}

export function getYouPayAmount(amount: Amount, price: Amount, tiers: readonly ProviderTier[]): string {
  const base = divided(amount, price);
  return base.plus(divided(getProvierTierByAmountQuote(base, price, tiers), price)).toFixed();
}

/** Decimals of a swap's amounts. */
export const getMaxPrecision = (precision: number | string) => Math.min(Number(precision), SWAP_MAX_PRECISION);

/** An amount as the screens take it: never negative, never more than was worked out. */
export function cutAmount(amount: Amount, precision: number): string {
  const decimal = new BigNumber(amount);
  return decimal.gt(0) ? decimal.decimalPlaces(getMaxPrecision(precision), BigNumber.ROUND_DOWN).toFixed() : '0';
}

// --- The swap's own fee ---

type Fees = Pick<VipTier, 'fee' | 'feeWithDiscount'>;

/** `zelPrice` is the worth of one unit paid. @public */
export const getSwapTokenFeeAmount = (amount: Amount, { feeWithDiscount }: Fees, zelPrice: Amount) =>
  new BigNumber(feeWithDiscount).times(amount).times(zelPrice).toFixed();

/** In ZEL when it is paid in ZEL, else in the asset paid. */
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

/** This pair is swapped by a contract on TRON, without a fee. */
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
    const [baseFamily, quoteFamily] = [paid, received].map(({ family }) => tickerOf(family)) as (Ticker | undefined)[];
    if (!baseFamily || !quoteFamily) return;
    return {
      ...{ baseTokenId: tokenIdOf(paid), quoteTokenId: tokenIdOf(received), baseFamily, quoteFamily },
      ...{ base: paid.abbr, quote: received.abbr },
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

/** The form begins with it. */
export const DEFAULT_ASSET: SwapFormAsset = {
  ...{ assetId: String(COIN.BTC), name: 'BTC', abbr: 'BTC', precision: 8, family: COIN.BTC },
  icon: TokenIcons.getTokenIcon({ family: COIN.BTC }),
};
