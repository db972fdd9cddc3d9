/**
 * Anybody can make a transfer of 0 tokens in somebody's name, to an address that looks like a known one. Whoever copies
 * that address from the history pays a thief: such transfers stay out of the lists.
 */
import { openAccountsStore } from '@/wallet/accountsStore';
import { type Transaction, TransactionType } from './types';

const database = () => openAccountsStore().db;

const isEmpty = ({ type, amount }: Transaction) =>
  type === TransactionType.TRANSFER_ASSSET && Number(amount ?? Number.NaN) === 0;

/** What this wallet handed over itself is none. Its record says so until the chain's own takes its place. */
export const isFake = (record: Transaction): boolean =>
  isEmpty(record) &&
  !database().objectForKey<Transaction>('Transaction', record.hash)?.handOver &&
  !database().objectForKey('OwnEmptyTransfer', record.hash);

/** For records of the chain that are no fakes. Runs inside the caller's write block. */
export function noteEmptyTransfers(records: readonly Transaction[]) {
  for (const { hash } of records.filter(isEmpty)) database().save('OwnEmptyTransfer', { hash });
}
