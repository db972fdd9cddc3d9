/** Formats the status, the duration and the amount of transactions that come from exchanges and TRON's indexer. */

import { COIN, type CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { FEES_PRIORITY, type FeePriority, ONE_TRX } from '@/config/constants';
import { t } from '@/i18n/translator';
import { openLink } from '@/platform/links';
import { type Amount, formatNumber } from '@/utils/amounts';
import { middleEllipsizeMode } from '@/utils/texts';
import { TokenIcons } from '@/utils/tokenIcons';
import { SwapStatus, TransactionStatus, TransactionType } from './types';

/**
 * The parts of a transaction that the amount functions read. All are optional, because the type
 * decides which are used: a freeze needs `frozenBalance`, a vote needs `votes`.
 */
export interface ExchangeTransaction {
  amount?: Amount;
  tokenId?: string;
  precision?: number;
  tokenPrice?: Amount;
  /** In sun, the base unit of TRX. */
  frozenBalance?: Amount;
  /**
   * The counts may be strings, so `getTotalVotes` converts them before it adds: 2 and '3' make 5,
   * not '23'.
   */
  votes?: Readonly<Record<string, { voteCount: number | string }>>;
}

const STATUS_LABELS: Readonly<Record<number, string>> = {
  [TransactionStatus.SUCCEED]: 'confirmed',
  [TransactionStatus.FAILED]: 'revoked',
  [TransactionStatus.UNCONFIRMED]: 'unconfimed',
};
const SWAP_LABELS: Readonly<Record<number, string>> = {
  [SwapStatus.SUCCEED]: 'Success',
  [SwapStatus.RUNNING]: 'Running',
  [SwapStatus.FAILED]: 'Failed',
};

/**
 * The type decides which field is read: swaps have status numbers of their own, and contract calls
 * use only the `success` flag. A number without a label gives an empty text.
 */
export function parseTxStatus(transaction: {
  type: number;
  status?: number;
  success?: boolean;
  swap?: { status: number } | null;
}): string {
  const { type, status = 0, success, swap } = transaction;
  // A missing or null `swap` counts as status 0.
  if (type === TransactionType.SWAP) return SWAP_LABELS[swap?.status ?? 0] ?? '';
  if (type === TransactionType.SMART_CONTRACT) return success ? 'Success' : 'Failed';
  return STATUS_LABELS[status] ?? '';
}

/**
 * Returns a range that starts at 1, and the coin and the priority choose its upper end. Chains
 * based on Ethereum count in minutes, the others in hours. Among the latter, the priority matters
 * only for BTC, since the rest use 24.
 */
export function transactionEstimatedTime(family: CoinId, priority: FeePriority): string {
  // Any priority other than low and standard takes the last value.
  const longest = (low: number, standard: number, high: number) =>
    priority === FEES_PRIORITY.LOW ? low : priority === FEES_PRIORITY.STANDARD ? standard : high;
  if (TokenIcons.isEthBased(family)) return `1-${longest(15, 6, 5)} ${t('contract.minute')}`;
  return `1-${family === COIN.BTC ? longest(24, 12, 6) : 24} ${t('contract.hours')}`;
}

/** Opens a page of the companion app. @public */
export const openDeepLink = (path: string) => openLink(`${TokenIcons.CompanionAppURL}auth/${path}`);

export function formatTokenId(id: string): string {
  // The result is the id by which `transferAmount` recognises TRX.
  if (id === '_') return String(COIN.TRX);
  // Only ids in the form of a TRON address, a T and 33 Base58 characters, are shortened. Numeric
  // ids such as 1002000 stay whole.
  return /^T[1-9A-HJ-NP-Za-km-z]{33}$/.test(id) ? middleEllipsizeMode(id, 10) : id;
}

/** @public */
export function transferAmount({ amount = 0, tokenId, precision = 0 }: ExchangeTransaction, family: CoinId): string {
  const value = new BigNumber(amount);
  // Outside TRON the amount is taken as whole coins, so `precision` isn't used to scale it.
  if (family !== COIN.TRX) return formatNumber(value, false, precision);
  if (tokenId === String(COIN.TRX)) return formatNumber(value.div(ONE_TRX), false, 6);
  if (!precision) return String(amount);
  // An integer is taken as base units and scaled, but a fraction must already be in whole tokens:
  // with precision 3, 1500 becomes 1.5 and 1.5 stays 1.5.
  return value.isInteger()
    ? formatNumber(value.shiftedBy(-precision), false, precision)
    : formatNumber(value, false, 6);
}

/** @public */
export const participateAmount = (amount: Amount = 0, price: Amount = 1) => new BigNumber(amount).div(price).toFixed();

/** @public */
export const exchangeAmount = (amount: Amount = 0, tokenId?: string, precision = 0) =>
  formatNumber(tokenId === '_' ? new BigNumber(amount).div(ONE_TRX) : new BigNumber(amount).shiftedBy(-precision));

/** @public */
export const getTotalVotes = (votes: ExchangeTransaction['votes'] = {}): number =>
  Object.values(votes).reduce((sum, { voteCount }) => sum + Number(voteCount), 0);

/** Returns the transaction's amount as text. `type` is the name of its type, such as "Freeze". */
export function parseAmountByType(transaction: ExchangeTransaction, type: string, family: CoinId): string {
  const { amount = 0, frozenBalance = 0, votes, tokenPrice, tokenId } = transaction;
  switch (type) {
    case 'Freeze':
      // `toFixed` without an argument keeps all decimals and avoids exponents: 2_500_000 sun give
      // 2.5.
      return new BigNumber(frozenBalance).div(ONE_TRX).toFixed();
    case 'Transfer':
    case 'Transfer Asset':
    case 'Rewards Withdraw':
    case 'Swap':
    case 'Smart Contract':
      return transferAmount(transaction, family);
    case 'Vote':
      return String(getTotalVotes(votes));
    case 'Participate':
      return participateAmount(amount, tokenPrice);
    case 'Exchange':
      return exchangeAmount(amount, tokenId);
    default:
      // Other types, such as Create, show their amount unscaled, or 0 if they have none.
      return String(amount);
  }
}
