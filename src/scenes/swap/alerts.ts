/**
 * The message below the amounts of the swap form: an error that prevents the swap, or a hint such as the minimum
 * amount.
 */
import { BigNumber } from 'bignumber.js';
import { t } from '@/i18n/translator';
import type { SwapFormAsset } from '@/services/swap/arithmetic';
import type { SwapPrices } from '@/store/slices/swap';
import { formatNumber } from '@/utils/amounts';
import type { Side } from './swapForm';

interface Situation {
  isBusy: boolean;
  /** True if the asset paid can't be swapped for any other asset. */
  hasNoPair: boolean;
  hasFailed: boolean;
  /** Error message if the amount exceeds the balance or the exchange's maximum. Otherwise empty. */
  excess: string;
  focus: Side;
  amounts: Record<Side, string>;
  prices: SwapPrices;
  assets: { base: SwapFormAsset; quote: SwapFormAsset };
}

const error = (text: string) => ({ text, isError: true });
const hint = (text: string) => ({ text, isError: false });

export function alertOf({ isBusy, hasNoPair, hasFailed, excess, focus, amounts, prices, assets }: Situation) {
  const { base, quote } = assets;
  const { minAmountPay, minAmountGet } = prices;
  if (isBusy) return hint(`${t('swap.loading')}...`);
  if (hasNoPair) return error(t('swap.alert.tokenHasNoActiveKeyPair', { token: base.abbr }));
  if (hasFailed) return error(t('swap.error.whileFetchingPrice', { token: quote.abbr }));
  if (excess) return error(excess);
  const [minimum, asset] = focus === 'youPay' ? [minAmountPay, base] : [minAmountGet, quote];
  if (!new BigNumber(amounts[focus]).lt(minimum)) return hint('');
  return hint(t('swap.alert.minimum', { value: formatNumber(minimum, false, asset.precision), family: asset.abbr }));
}
