/** The one line below the amounts that says what keeps the swap from going on. */
import { BigNumber } from 'bignumber.js';
import { t } from '@/i18n/translator';
import type { SwapFormAsset } from '@/services/swap/arithmetic';
import type { SwapPrices } from '@/store/slices/swap';
import { formatNumber } from '@/utils/amounts';
import type { Side } from './swapForm';

interface Situation {
  isBusy: boolean;
  /** Nothing can be had for what is paid. */
  hasNoPair: boolean;
  hasFailed: boolean;
  /** What is too much about the amount. */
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
