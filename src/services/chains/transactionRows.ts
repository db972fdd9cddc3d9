/** The parts of a transaction row that are the same on all chains: names, icons, directions and amounts. */

import { type CoinId, kindOf } from '@wallet-sdk/coins';
import { formatNumber } from '@/utils/amounts';
import { AccountHelpers } from '@/wallet/accountHelpers';
import { SwapStatus, type Transaction, type TransactionRow, TransactionType, type TransactionTypeName } from './types';

const TYPE_NAMES: Readonly<Record<TransactionType, TransactionTypeName>> = {
  [TransactionType.TRANSFER]: 'Transfer',
  [TransactionType.TRANSFER_ASSSET]: 'Transfer Asset',
  [TransactionType.FREEZE]: 'Freeze',
  [TransactionType.UNFREEZE]: 'Unfreeze',
  [TransactionType.VOTE]: 'Vote',
  [TransactionType.SMART_CONTRACT]: 'Smart Contract',
  [TransactionType.REWARDS_WITHDRAW]: 'Rewards Withdraw',
  [TransactionType.SWAP]: 'Swap',
  // Each list shows this type as a swap or as a transfer, depending on the list's asset.
  [TransactionType.SWAP_SPECIAL]: '',
};

/** Returns an empty text for an unknown type, which a newer back end may send. @public */
export const parseTxType = (type: TransactionType): TransactionTypeName => TYPE_NAMES[type] ?? '';

/** Returns whether the address is a sender. `from` may contain several addresses, separated by commas. @public */
export const isSendTransaction = (address: string, from: string | readonly string[]) =>
  String(from).trim().toLowerCase().split(',').includes(address.toLowerCase());

/**
 * Returns the wallet's names for a comma-separated list of addresses. An address without a name stays as it is. @public
 */
export const parseAddress = (addresses: string, family: CoinId): string[] =>
  addresses ? AccountHelpers.getAliasByAddress(addresses.split(','), family) : [];

/** On UTXO chains, shows the wallet's current names for the row's addresses. Returns rows of other chains unchanged. */
export function withNames<Row extends Pick<TransactionRow, 'addresses' | 'from' | 'to'>>(
  row: Row,
  family: CoinId,
): Row {
  const [from = '', to = ''] = row.addresses;
  return kindOf(family) === 'utxo' ? { ...row, from: parseAddress(from, family), to: parseAddress(to, family) } : row;
}

const ICONS: Readonly<Record<number, string>> = {
  [TransactionType.REWARDS_WITHDRAW]: 'transfer-angle-down',
  [TransactionType.SWAP]: 'exchange',
  [TransactionType.UNFREEZE]: 'unfreeze-fill',
  [TransactionType.FREEZE]: 'freeze',
  [TransactionType.VOTE]: 'vote',
  [TransactionType.SMART_CONTRACT]: 'smartcontract',
};

/** @public */
export function parseTxIconsByType({ type, fromAddress }: Pick<Transaction, 'type' | 'fromAddress'>, address: string) {
  if (type !== TransactionType.TRANSFER && type !== TransactionType.TRANSFER_ASSSET) return ICONS[type] ?? 'search';
  return isSendTransaction(address, fromAddress) ? 'transfer-angle-up' : 'transfer-angle-down';
}

/** Formats a number with its unit, such as a fee. Returns null for 0, so that the row doesn't show it. */
export const amountOrNothing = (value: number | null | undefined, unit = '', precision = 0) =>
  value ? formatNumber(value, precision > 0, precision) + unit : null;

/** Returns a row without its fees. `precision` is the number of decimals of the chain's own coin. */
export function commonRow(record: Transaction, address: string, precision: number): Omit<TransactionRow, 'fees'> {
  const { hash, assetId, assetName, amount, timestamp, toAddress, fromAddress, family, type, swap } = record;
  return {
    id: hash,
    block: record.block,
    type: parseTxType(type),
    amount,
    formatedAmount: formatNumber(amount ?? 0, false, precision),
    tokenId: assetId,
    tokenName: assetName,
    timestamp,
    time: timestamp,
    contractAddress: assetId === String(family) ? [] : [assetId],
    from: [fromAddress],
    to: [toAddress],
    confirmed: record.confirmations > 0,
    status: record.status,
    swap:
      type === TransactionType.SWAP
        ? {
            status: swap?.status ?? SwapStatus.RUNNING,
            base: swap?.base ?? ' ',
            quote: swap?.quote ?? ' ',
            broadcastId: swap?.broadcastId ?? '',
          }
        : null,
    iconName: parseTxIconsByType(record, address),
    description: '',
    addresses: [fromAddress, toAddress],
    isSend: isSendTransaction(address, fromAddress),
  };
}
