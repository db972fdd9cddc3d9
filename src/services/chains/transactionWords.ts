/** Labels, colours and icons of transactions, for the lists and the details screen. */
import dayjs from 'dayjs';
import { Colors, type LiteralColor } from '@/config/colors';
import { type TextKey, t } from '@/i18n/translator';
import { isMainToken } from '@/utils/assets';
import { isSwapOverdue } from './swapTimeout';
import {
  FreezeResourceType,
  SwapStatus,
  type TransactionRow,
  TransactionStatus,
  type TransactionTypeName,
  type TrxOptions,
} from './types';

/** Details of a token sale. */
interface ContractData {
  unityValue?: number | null;
  totalSupply?: number | null;
  description?: string;
  startTime?: number | null;
  endTime?: number | null;
}

export type DetailSource = TransactionRow & { contractData?: ContractData };

interface TypeStyle {
  label: TextKey;
  badgeColor: LiteralColor;
  showAmount: boolean;
  /** The label above the amount. */
  amountText: TextKey;
}

const style = (
  label: TextKey,
  badgeColor: LiteralColor = Colors.softBlue,
  showAmount = true,
  amountText: TextKey = 'transactionDetail.amount',
): TypeStyle => ({ label: label, badgeColor, showAmount, amountText });

const STYLES: Readonly<Record<TransactionTypeName, TypeStyle>> = {
  Transfer: style('transactions.receive'),
  'Transfer Asset': style('transactions.receive'),
  Freeze: style('transactions.freeze', Colors.brightCyan, true, 'transactionDetail.frozenBalance'),
  Unfreeze: style('transactions.unfreeze', Colors.darkBlue, true, 'transactionDetail.unfrozenBalance'),
  Vote: style('transactions.vote', Colors.moderateMagenta, true, 'transactionDetail.totalVotes'),
  Swap: style('transactions.swap', Colors.moderatePink),
  'Smart Contract': style('transactions.smartContract', Colors.strongViolet, false),
  'Rewards Withdraw': style('transactions.rewardsWithdraw', Colors.softBlue, false),
  '': style('transactionDetail.title'),
};

export const getTranslatedType = (type: TransactionTypeName, isSend: boolean) =>
  t(type.startsWith('Transfer') && isSend ? 'transactions.send' : STYLES[type].label);

export function getTransalationStatus({
  type,
  swap,
  confirmed,
  status,
}: Pick<TransactionRow, 'type' | 'swap' | 'confirmed'> & { status?: TransactionStatus | null }) {
  if (type === 'Swap' && swap?.status === SwapStatus.FAILED) return t('transactions.failed');
  if (type === 'Swap' && swap?.status === SwapStatus.RUNNING) return t('transactions.running');
  if (confirmed && (!status || status === TransactionStatus.SUCCEED)) return t('transactions.confirmed');
  return t(status === TransactionStatus.FAILED ? 'transactions.revoked' : 'transactions.unconfirmed');
}

/**
 * Splits a status such as "Failed. Please write to …" into the status itself and the advice for the user. The advice is
 * shown on its own line.
 */
export function splitStatus(text: string) {
  const [, status = text, advice = ''] = /^(.+?)\. +(.+)$/.exec(text) ?? [];
  return { status, advice };
}

/** @public */
export const getHeaderBadgeColor = (type: TransactionTypeName) => STYLES[type].badgeColor;
/** @public */
export const getHeaderAmountText = (type: TransactionTypeName) => t(STYLES[type].amountText).toUpperCase();

/** The status of a transaction or of a swap. Both use the same numbers for success and failure. */
type Status = TransactionStatus | SwapStatus | null | undefined;

export function parseTransactionColors(status: Status) {
  if (status === TransactionStatus.SUCCEED) return Colors.limeGreen;
  return status === TransactionStatus.FAILED ? Colors.brightRed : Colors.brightOrange;
}

export function parseTransactionBadgeIcon(status: Status): 'check' | 'close' | 'history' {
  if (status === TransactionStatus.SUCCEED) return 'check';
  return status === TransactionStatus.FAILED ? 'close' : 'history';
}

export const parseResourceType = (resource: FreezeResourceType) =>
  t(resource === FreezeResourceType.ENERGY ? 'transactionDetail.energy' : 'transactionDetail.bandwidth');

const saleTime = (time?: number | null) => (time ? dayjs(time).format('DD/MM/YYYY hh:mm A') : null);

const toVotes = (trx?: TrxOptions | null) =>
  (trx?.voteList ?? []).map(({ voteAddress, amount }) => ({ voteAddress, voteCount: amount }));

function detailOf(row: DetailSource) {
  const { id, tokenId, tokenName, from, to, contractAddress, timestamp, confirmed, status, type, swap, fees } = row;
  const { contractData, rawFee, tokenPrecision } = row;
  const hasUnits = tokenPrecision !== undefined || isMainToken(tokenId);
  return {
    id,
    tokenId,
    tokenName,
    from,
    to,
    contractAddress,
    timestamp,
    confirmed,
    status,
    type,
    swap,
    fees,
    block: row.block && row.block > 0 ? row.block : null,
    smartContract: row.smartContract ?? null,
    votes: toVotes(row.trx),
    displayType: getTranslatedType(type, row.isSend).toUpperCase(),
    badgeColor: getHeaderBadgeColor(type),
    showAmount: STYLES[type].showAmount,
    amountText: getHeaderAmountText(type),
    iconName: row.iconName,
    displayAmount: row.formatedAmount,
    memoCode: row.memoCode,
    unityValue: contractData?.unityValue ?? null,
    totalSupply: contractData?.totalSupply ?? null,
    description: contractData?.description ?? '',
    freezeType: row.trx?.freeze?.resourceType ?? null,
    startTime: saleTime(contractData?.startTime),
    endTime: saleTime(contractData?.endTime),
    nonce: row.nonce ?? null,
    /** The data needed to send the transfer again at a higher fee. */
    speedUpData: {
      rawFee: { fee: rawFee?.fee ?? 0, gasLimit: rawFee?.gasLimit ?? 0, gasPrice: rawFee?.gasPrice ?? 0 },
      // Without the token's decimals, the amount can't be converted to base units, so the transfer can't be sent again.
      amount: hasUnits ? row.amount : null,
      tokenId,
      tokenPrecision: tokenPrecision ?? 0,
      family: row.family,
    },
  };
}

export type TransactionDetail = ReturnType<typeof detailOf>;

export function parseTxToDetail(row: DetailSource): TransactionDetail;
export function parseTxToDetail(row?: DetailSource | null): TransactionDetail | null;
export function parseTxToDetail(row?: DetailSource | null) {
  return row ? detailOf(row) : null;
}

/**
 * Updates a row of a swap that is already shown. If the fetched history contains the swap, the row gets the id from
 * there. Otherwise, an overdue swap is shown as failed.
 */
function settleSwap(row: TransactionRow, fetched: readonly TransactionRow[]): TransactionRow {
  if (!row.swap?.broadcastId) return row;
  const { broadcastId } = row.swap;
  const found = fetched.find(({ swap }) => swap?.broadcastId === broadcastId);
  if (found) return { ...row, id: found.id };
  if (!isSwapOverdue(row, row.confirmed)) return row;
  return { ...row, status: TransactionStatus.FAILED, swap: { ...row.swap, status: SwapStatus.FAILED }, block: -1 };
}

/** Returns the fetched rows, followed by the rows shown before that aren't among them. */
export function txUnion(fetched: readonly TransactionRow[], shown: readonly TransactionRow[]): TransactionRow[] {
  const ids = new Set(fetched.map(({ id }) => id));
  return [...fetched, ...shown.map((row) => settleSwap(row, fetched)).filter(({ id }) => !ids.has(id))];
}
