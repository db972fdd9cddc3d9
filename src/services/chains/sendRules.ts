/** Checks whether a transfer can be paid, and which fees, memos and tags are valid. Amounts are in display units. */

import { tagWithin } from '@wallet-sdk/addresses';
import { COIN, type CoinId, chainFacts, isEvm } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import {
  AMOUNT_LESS_THAN_ZERO,
  BANDWIDTH_COST,
  BYTE_FEE_MAX,
  DEFAULT,
  FEE_GREATER_THAN_AMOUNT,
  FEE_GREATER_THAN_BALANCE,
  FEE_REPLACE_MULTIPLIER,
  FEES_PRIORITY,
  type FeePriority,
  GAS_LIMIT_ETH_MAX,
  GAS_LIMIT_ETH_MIN,
  GAS_LIMIT_ETH_TOKENS_MIN,
  GAS_PRICE_ETH_MIN,
  TRX_TO_BURN,
  XRP_MAX_TAG,
} from '@/config/constants';
import { t } from '@/i18n/translator';
import { type Amount, formatNumber } from '@/utils/amounts';
import { type FeeEstimate, isMainToken } from '@/utils/assets';
import { getBandwidth } from './currentResources';
import type { TransactionDetail } from './transactionWords';
import type { CustomFee } from './types';

/** The alerts of the screens that send. Only one is open at a time. */
export const ALERT_TYPES = {
  MEMO: 'memo',
  UNITIALIZED_ACCOUNT: 'unitializedAccount',
  FETCH_ERROR: 'fetchError',
  GAS_PRICE_EXPLANATION: 'gasPriceExplanation',
  GAS_LIMIT_EXPLANATION: 'gasLimitExplanation',
  SATS_PER_BYTE_EXPLANATION: 'satsPerByteExplanation',
  CLOSED: '',
  NONCE: 'nonce',
} as const;
export type AlertType = (typeof ALERT_TYPES)[keyof typeof ALERT_TYPES];

export const CUSTOM_FEE_INPUTS = {
  GAS_PRICE: 'gasPrice',
  GAS_LIMIT: 'gasLimit',
  SATS_PER_BYTE: 'satsPerByte',
  NONCE: 'nonce',
} as const satisfies Record<string, keyof CustomFee>;

const WITHOUT_PRIORITIES: readonly number[] = [COIN.TRX, COIN.BNB, COIN.XRP];

export const hasFee = (family: CoinId) => family !== COIN.TRX;
export const canSelectTxPriority = (family: CoinId) => !WITHOUT_PRIORITIES.includes(family);
export const needMemoInput = (family: CoinId) => family === COIN.BNB || family === COIN.XRP;

/**
 * The parameters of the functions below: the amount to send, its fee, the balances of the asset and of the chain's own
 * coin, and the ids of both. If the ids are equal, the transfer sends the chain's own coin.
 */
type TransferArguments = [
  amount: Amount,
  fee: Amount,
  balance: Amount,
  mainBalance: Amount,
  assetId: string,
  coinId: string,
];

export function isTryingToSendMax(...[amount, fee, balance, , assetId, coinId]: TransferArguments): boolean {
  const cost = new BigNumber(fee);
  return assetId === coinId && !cost.isZero() && cost.plus(amount).gte(balance);
}

/**
 * Returns the amount that the receiver gets. If the whole balance of the chain's own coin is sent, the fee is
 * subtracted from it.
 */
export function amountAfterFee(...transfer: TransferArguments): BigNumber {
  const [amount, fee, balance] = transfer;
  return isTryingToSendMax(...transfer) ? new BigNumber(balance).minus(fee) : new BigNumber(amount);
}

export function canSend(...[amount, fee, balance, mainBalance, assetId, coinId]: TransferArguments): boolean {
  const main = new BigNumber(mainBalance);
  const isCoin = assetId === coinId;
  if (Number(coinId) === COIN.TRX) {
    if (!isCoin) return main.gte(TRX_TO_BURN);
    return new BigNumber(getBandwidth()).gt(BANDWIDTH_COST) || main.minus(amount).gte(TRX_TO_BURN);
  }
  if (new BigNumber(fee).isZero()) return false;
  // For the chain's own coin, the balance only has to be higher than the fee. If it doesn't cover the amount as well,
  // the fee is subtracted from the amount.
  return isCoin ? new BigNumber(balance).gt(fee) : main.gte(fee) && new BigNumber(balance).gte(amount);
}

/**
 * Returns the reason why the user should choose a lower fee, such as `FEE_GREATER_THAN_AMOUNT`. Returns `DEFAULT` if
 * there is none.
 */
export function askForLowPriority(...[amount, fee, balance, mainBalance, assetId, coinId]: TransferArguments): string {
  const cost = new BigNumber(fee);
  if (cost.isZero()) return DEFAULT;
  if (assetId !== coinId) return cost.gt(mainBalance) ? FEE_GREATER_THAN_BALANCE : DEFAULT;
  if (cost.gt(balance)) return FEE_GREATER_THAN_BALANCE;
  const rest = new BigNumber(balance).minus(cost);
  if (cost.plus(amount).gte(balance)) {
    if (rest.lte(0)) return AMOUNT_LESS_THAN_ZERO;
    if (cost.gt(rest)) return FEE_GREATER_THAN_AMOUNT;
  }
  return cost.gt(amount) ? FEE_GREATER_THAN_AMOUNT : DEFAULT;
}

const isDigits = (value: unknown) => /^\d+$/.test(String(value ?? ''));

const isTag = (tag: string) =>
  tag === '' || (isDigits(tag) && tag.length <= XRP_MAX_TAG.length && new BigNumber(tag).lte(XRP_MAX_TAG));

/** The chain limits the memo's length in bytes, and an accented letter takes two. */
const isMemo = (memo: string) => new TextEncoder().encode(memo).length <= 128;

/**
 * Returns an error message, or an empty text if the memo or destination tag is valid. An XRP address can contain a tag.
 * Then the user may enter only the same tag or none.
 */
export function validateMemo(family: CoinId, memo?: string | null, address?: string | null): string {
  const text = String(memo ?? '');
  if (family === COIN.BNB && !isMemo(text)) return t('send.step2.memoError.BNB');
  if (family !== COIN.XRP) return '';
  if (!isTag(text)) return t('send.step2.memoError.XRP');
  const tag = tagWithin(address ?? '');
  return text === '' || tag === undefined || Number(text) === tag ? '' : t('send.otherTag', { tag });
}

/** Returns the lowest fee at which nodes relay a transfer, in base units per byte. */
export function minByteFee(family: CoinId): number {
  const chain = chainFacts(family);
  return chain.kind === 'utxo' ? chain.minByteFee : 1;
}

/** Returns the lowest and the highest value that the networks accept for an input of the custom fee. */
export function customFeeRange(name: string, assetId: string | number): [min: number, max: number] {
  switch (name) {
    case CUSTOM_FEE_INPUTS.GAS_LIMIT:
      return [isMainToken(assetId) ? GAS_LIMIT_ETH_MIN : GAS_LIMIT_ETH_TOKENS_MIN, GAS_LIMIT_ETH_MAX];
    case CUSTOM_FEE_INPUTS.SATS_PER_BYTE:
      return [minByteFee(Number(assetId) as CoinId), BYTE_FEE_MAX];
    default:
      return [GAS_PRICE_ETH_MIN, Number.POSITIVE_INFINITY];
  }
}

export function validateCustomFeeInputs(value: unknown, name: string, assetId: string | number): boolean {
  switch (name) {
    case CUSTOM_FEE_INPUTS.GAS_PRICE:
    case CUSTOM_FEE_INPUTS.GAS_LIMIT:
    case CUSTOM_FEE_INPUTS.SATS_PER_BYTE: {
      const [min, max] = customFeeRange(name, assetId);
      return isDigits(value) && new BigNumber(String(value)).gte(min) && new BigNumber(String(value)).lte(max);
    }
    case CUSTOM_FEE_INPUTS.NONCE:
      return value === '' || isDigits(value);
    default:
      return false;
  }
}

export function validateCustomFee(customFee: CustomFee | null | undefined, family: CoinId, assetId: string | number) {
  if (!customFee || !canSelectTxPriority(family)) return false;
  const { GAS_PRICE, GAS_LIMIT, SATS_PER_BYTE } = CUSTOM_FEE_INPUTS;
  const names = isEvm(family) ? [GAS_PRICE, GAS_LIMIT] : [SATS_PER_BYTE];
  return names.every((name) => validateCustomFeeInputs(customFee[name]?.value, name, assetId));
}

type FeeLevels = Omit<FeeEstimate, 'renderPrecision'>;

const FEE_LEVELS: Readonly<Record<FeePriority, keyof FeeLevels>> = {
  [FEES_PRIORITY.LOW]: 'low',
  [FEES_PRIORITY.STANDARD]: 'standard',
  [FEES_PRIORITY.HIGH]: 'high',
  // A custom fee has no level. The standard level replaces the values that the user didn't enter.
  [FEES_PRIORITY.CUSTOM]: 'standard',
};

export const getCurrentFee = (priority: FeePriority | undefined, levels: FeeLevels) =>
  levels[FEE_LEVELS[priority ?? FEES_PRIORITY.STANDARD]];

/**
 * Formats a fee with its unit. On TRON, `fee` is ignored: the result is always how much TRX a transfer burns if the
 * account has no bandwidth or energy left.
 */
export const formatFeeValue = (family: CoinId, fee: Amount, precision: number, unit: string) =>
  `${formatNumber(family === COIN.TRX ? TRX_TO_BURN : fee, true, precision)} ${unit}`;

/**
 * Calculates a transfer that replaces a pending one at a higher fee. The replacement can spend the pending transfer's
 * amount and fee again, because the network mines only one of the two.
 */
export function speedUpTransaction(
  { speedUpData }: Pick<TransactionDetail, 'speedUpData'>,
  newFee: Amount,
  pendingFee: Amount,
  mainBalance: Amount,
): { amountToSend: string; feeAmount: string; success: boolean } {
  const amount = new BigNumber(speedUpData?.amount ?? Number.NaN);
  const fee = BigNumber.max(newFee, new BigNumber(pendingFee).times(FEE_REPLACE_MULTIPLIER));
  const coinFunds = new BigNumber(mainBalance).plus(pendingFee);
  if (amount.isNaN() || fee.isNaN() || coinFunds.isNaN()) throw new Error('zel_erro_speed_up');

  const feeAmount = fee.toFixed();
  const { tokenId } = speedUpData;
  const family = String(speedUpData.family);
  if (tokenId !== family) {
    const success = canSend(amount, fee, amount, coinFunds, tokenId, family);
    return { amountToSend: amount.toFixed(), feeAmount, success };
  }
  const funds = coinFunds.plus(amount);
  const amountToSend = amountAfterFee(amount, fee, funds, funds, tokenId, family).toFixed();
  return canSend(amountToSend, fee, funds, funds, tokenId, family)
    ? { amountToSend, feeAmount, success: true }
    : { amountToSend: '0', feeAmount, success: false };
}
