/** Checks whether a swap can be paid, and calculates the amounts for its confirmation. Amounts are in display units. */

import { COIN, type CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { BANDWIDTH_COST, TRX_TO_BURN, ZEL_TX_ENERGY_COST } from '@/config/constants';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { type Amount, formatNumber } from '@/utils/amounts';
import { openAccountsStore } from '@/wallet/accountsStore';
import { openContactsStore } from '@/wallet/contactsStore';
import { getBandwidth, getEnergy } from '../chains/currentResources';
import { amountAfterFee } from '../chains/sendRules';
import type { SwapForm } from './arithmetic';

export interface SwapCheck {
  family: CoinId;
  /** The asset that the user pays. `amountToSend` is in this asset. */
  assetId: string;
  amountToSend: Amount;
  networkFee: Amount;
  /** The balance of the chain's own coin, which pays the network fee. */
  mainAssetBalance: Amount;
  /** The exchange's fee for the swap. */
  feeAmount: Amount;
  minAmountPay: Amount;
}

interface CommonChecks {
  address?: string | null;
  isLoadingVipTier?: boolean;
  isLoadingTransaction?: boolean;
  errorCalcFee?: boolean;
  isLoadingNetworkFee?: boolean;
  /** The error message for an invalid memo or destination tag. */
  memoError?: string;
  errorCheckingAccount?: boolean;
  checkingAccount?: boolean;
  errorFetchVipTier?: boolean;
}

/** Returns `a` divided by `b`, rounded down to the given number of decimals. */
export const calculateQuotation = (a: Amount, b: Amount, decimals: number): string =>
  new BigNumber(a).div(b).decimalPlaces(decimals, BigNumber.ROUND_DOWN).toFixed();

function checkHasEnergyOrTrx(mainBalance: Amount, assetId: string, amount: Amount, family: CoinId): boolean {
  if (family !== COIN.TRX) return false;
  try {
    const balance = new BigNumber(mainBalance);
    return assetId === String(COIN.TRX)
      ? new BigNumber(getBandwidth()).gt(BANDWIDTH_COST) || balance.minus(amount).gte(TRX_TO_BURN)
      : balance.gte(TRX_TO_BURN) || new BigNumber(getEnergy()).gt(ZEL_TX_ENERGY_COST);
  } catch (error) {
    logError('checkHasEnergyOrTrx', error);
    return false;
  }
}

function getFamilyName(family: CoinId): string {
  const coin = openAccountsStore().getAsset(family);
  if (!coin) throw new Error(`There is no asset ${family}`);
  return coin.abbr || coin.name;
}

function canPay({ family, assetId, amountToSend, networkFee, mainAssetBalance, feeAmount, minAmountPay }: SwapCheck) {
  if (!new BigNumber(feeAmount).gte(0)) return false;
  if (family === COIN.TRX) return checkHasEnergyOrTrx(mainAssetBalance, assetId, amountToSend, family);
  const rest = new BigNumber(mainAssetBalance).minus(networkFee);
  const isCovered =
    assetId === String(family) ? rest.gte(minAmountPay) && new BigNumber(amountToSend).gte(minAmountPay) : rest.gte(0);
  return isCovered && new BigNumber(networkFee).gte(0);
}

/** `message` explains to the user what is missing. It is empty if the swap can be paid. @public */
export function checkCanSwap(swap: SwapCheck): { canSwap: boolean; message: string } {
  if (canPay(swap)) return { canSwap: true, message: '' };
  const message =
    swap.family === COIN.TRX
      ? t('swap.confirmation.notEnoughEnergyMessageSwap')
      : t('swap.confirmation.notEnoughNetworkFeeMessageSwap', { mainAssetAbbr: getFamilyName(swap.family) });
  return { canSwap: false, message };
}

/**
 * Returns the amount that is sent to the exchange. If the whole balance of a coin is paid, the network fee is
 * subtracted from it.
 */
function getDeposit({ selectedAsset, available, amount }: SwapForm, networkFee: Amount): BigNumber {
  const { assetId, family } = selectedAsset;
  if (family === COIN.TRX) return new BigNumber(amount);
  return amountAfterFee(amount, networkFee, available, available, assetId, String(family));
}

/**
 * Returns the amount that is converted after fees are subtracted, as text with its unit. A fee paid in ZEL isn't
 * subtracted.
 */
function getTotalConvert(
  swapFee: Amount,
  form: SwapForm,
  unit: string,
  paysFeeInZel: boolean,
  networkFee: Amount,
): string {
  const total = getDeposit(form, networkFee).minus(paysFeeInZel ? 0 : swapFee);
  return `${formatNumber(total, false, form.selectedAsset.precision)} ${unit}`;
}

export const SwapChecks = {
  checkHasEnergyOrTrx,
  getEnergy,
  commonChecks: ({ address, ...obstacles }: CommonChecks): boolean =>
    Boolean(address) && !Object.values(obstacles).some(Boolean),
  getFamilyName,
  getDeposit,
  getTotalConvert,
  getAccountsByFamily: ({ selectedAsset }: SwapForm) => [
    ...openAccountsStore().filterByFamily(selectedAsset.family).records,
  ],
  getContactsByFamily: ({ selectedAsset }: SwapForm) =>
    openContactsStore().contacts.records.filter(({ family }) => String(family) === String(selectedAsset.family)),
  calculateQuotation,
  checkCanSwap,
  getBandwidth,
};
