/**
 * Returns the content of a transaction's row and calculates the row's height. With known heights, a long list can
 * position its rows without measuring them.
 */
import { Colors, type LiteralColor } from '@/config/colors';
import { TRANSACTION_LIST_MAX_LABEL } from '@/config/constants';
import { ALIAS_ADDRESS_REWARDS, REWARDS_ADDRESS } from '@/config/tokens';
import { type TextKey, t } from '@/i18n/translator';
import {
  getTransalationStatus,
  getTranslatedType,
  parseTransactionBadgeIcon,
  parseTransactionColors,
  splitStatus,
} from '@/services/chains/transactionWords';
import {
  SwapStatus,
  type TransactionRow,
  type TransactionStatus,
  type TransactionTypeName,
} from '@/services/chains/types';
import { fixNumber } from '@/utils/amounts';
import { shortenString } from '@/utils/texts';

interface TypeStyle {
  badgeColor: LiteralColor;
  iconSize: number;
  testID?: string;
  /** Text next to the amount. Replaces the name of the transaction's token. */
  tokenName?: string;
}

const TRANSFER: TypeStyle = { badgeColor: Colors.blue, iconSize: 20, testID: 'transaction-title' };

const TYPE_STYLES: Readonly<Record<TransactionTypeName, TypeStyle>> = {
  Transfer: TRANSFER,
  'Transfer Asset': TRANSFER,
  'Rewards Withdraw': TRANSFER,
  Swap: { badgeColor: Colors.moderatePink, iconSize: 16, testID: 'swap-title' },
  Freeze: { badgeColor: Colors.brightCyan, iconSize: 20, testID: 'freeze-title', tokenName: '' },
  Unfreeze: { badgeColor: Colors.darkBlue, iconSize: 18, testID: 'unfreeze-title', tokenName: 'TRX' },
  Vote: { badgeColor: Colors.moderateMagenta, iconSize: 16, testID: 'vote-tittle' },
  'Smart Contract': { badgeColor: Colors.strongViolet, iconSize: 20, tokenName: '' },
  '': { badgeColor: Colors.softBlue, iconSize: 18, tokenName: '' },
};

/** Returns the amount as text. Returns an empty text if the transaction has no amount or if the amount is 0. */
function amountOf({ type, amount, formatedAmount }: TransactionRow) {
  if (type === '' || (type === 'Smart Contract' && !amount)) return '';
  return Number(fixNumber(formatedAmount)) === 0 ? '' : formatedAmount;
}

/** Returns the content of the first two lines: type, amount and status. */
export function headOf(item: TransactionRow) {
  const { type, isSend, swap } = item;
  const { tokenName = item.tokenName, ...style } = TYPE_STYLES[type];
  const status: TransactionStatus | SwapStatus = swap?.status ?? item.status;
  const amount = amountOf(item);
  return {
    ...style,
    badge: getTranslatedType(type, isSend).toUpperCase(),
    amount,
    tokenName: amount && tokenName,
    statusColor: parseTransactionColors(status),
    statusIcon: parseTransactionBadgeIcon(status),
    statusText: splitStatus(getTransalationStatus(item)).status,
  };
}

export interface AddressLine {
  title?: string;
  text: string;
  /** Number of further addresses, such as "2+". */
  more?: string;
}

function lineOf(title: TextKey, [first = '', ...others]: readonly string[]): AddressLine {
  const more = others.length > 0 ? `${Math.min(others.length, TRANSACTION_LIST_MAX_LABEL)}+` : undefined;
  return { title: t(title), text: shortenString(first === REWARDS_ADDRESS ? ALIAS_ADDRESS_REWARDS : first), more };
}

const isUsable = (addresses: readonly string[]) => addresses.join('') !== '';

type Addresses = Pick<TransactionRow, 'swap' | 'from' | 'to' | 'contractAddress'>;

function swapLines({ base, quote, status }: NonNullable<TransactionRow['swap']>): AddressLine[] {
  const isKnown = base.trim() !== '' && quote.trim() !== '';
  const { advice } = splitStatus(t('transactions.failed'));
  return [
    ...(isKnown ? [{ title: t('transactions.swapKeypair'), text: `${base.trim()}-${quote.trim()}` }] : []),
    ...(status === SwapStatus.FAILED && advice ? [{ text: advice }] : []),
  ];
}

/**
 * Returns the lines below the status. A swap has its pair of assets and, if it failed, advice for the user. All other
 * transactions have their addresses.
 */
export function addressLines({ swap, from, to, contractAddress }: Addresses): AddressLine[] {
  if (swap) return swapLines(swap);
  const lines =
    isUsable(from) && isUsable(to) ? [lineOf('transactions.from', from), lineOf('transactions.to', to)] : [];
  return isUsable(contractAddress) ? [...lines, lineOf('transactions.contract', contractAddress)] : lines;
}

/** Heights and distances within a row. `TransactionListItem` uses them for its styles, and `heightOf` adds them up. */
export const SIZES = { padding: 12, badge: 24, gap: 10, status: 16, addressLine: 18, margin: 8 } as const;

const { padding, badge, gap, status, addressLine, margin } = SIZES;

const heightOf = (row: Addresses) => {
  const lines = addressLines(row).length;
  return 2 * padding + badge + gap + status + (lines > 0 ? gap + lines * addressLine : 0) + margin;
};

export interface RowFrame {
  key: string;
  index: number;
  length: number;
  offset: number;
}

/**
 * Returns the key and the position of each row. A history may contain the same transaction id twice, so a repeated id
 * gets a suffix to keep the keys unique.
 */
export function frameRows(rows: readonly TransactionRow[]): RowFrame[] {
  const seen = new Map<string, number>();
  let offset = 0;
  return rows.map((row, index) => {
    const before = seen.get(row.id) ?? 0;
    seen.set(row.id, before + 1);
    const frame = { key: before > 0 ? `${row.id}-${before}` : row.id, index, length: heightOf(row), offset };
    offset += frame.length;
    return frame;
  });
}
