import { COIN, type CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { ZEL_ADDRESS } from '@/config/tokens';
import { t } from '@/i18n/translator';
import { SwapChecks } from '@/services/swap/swapChecks';
import { isUnread } from '@/store/slices/accounts';
import { openAccountsStore } from '@/wallet/accountsStore';
import type { Offer } from './swapRun';

const balanceOf = (address: string, family: CoinId, assetId: string) =>
  openAccountsStore().getBalancesController(address, family).withStaking(assetId).value || '0';

interface Costs extends Pick<Offer, 'youPay' | 'sender' | 'networkFee' | 'zelFee'> {
  /** The exchange's fee, in the asset paid. */
  feeAmount: string;
  minAmountPay: string | number;
}

/**
 * Returns an error message if the balances don't cover the swap and its fees. Otherwise, returns an empty text. If one of
 * these balances was never read, the message says so, because the account may well have enough.
 */
export function findProblem(costs: Costs): string {
  const { youPay, sender, zelFee } = costs;
  const problem = findMissing(costs);
  const isUnknown =
    isUnread(sender, String(youPay.selectedAsset.family)) ||
    (zelFee !== null && [String(COIN.TRX), ZEL_ADDRESS].some((id) => isUnread(zelFee.from, id)));
  return problem && isUnknown ? t('error.notUpdated') : problem;
}

function findMissing({ youPay, sender, networkFee, zelFee, feeAmount, minAmountPay }: Costs): string {
  const { family, assetId } = youPay.selectedAsset;
  const { canSwap, message } = SwapChecks.checkCanSwap({
    family,
    assetId,
    amountToSend: youPay.amount,
    networkFee,
    feeAmount,
    minAmountPay,
    mainAssetBalance: balanceOf(sender, family, String(family)),
  });
  if (!canSwap) return message;
  if (!zelFee) return '';
  const paidTrx = assetId === String(COIN.TRX) ? youPay.amount : 0;
  const trx = new BigNumber(balanceOf(zelFee.from, COIN.TRX, String(COIN.TRX))).minus(paidTrx);
  if (!SwapChecks.checkHasEnergyOrTrx(trx, ZEL_ADDRESS, zelFee.amount, COIN.TRX)) {
    return t('swap.confirmation.notEnoughEnergyMessageSwap');
  }
  return new BigNumber(zelFee.amount).gt(balanceOf(zelFee.from, COIN.TRX, ZEL_ADDRESS))
    ? t('swap.confirmation.notEnoughMessage', { amount: zelFee.amount })
    : '';
}
