/**
 * Hides fake transfers from the lists. Anybody can make a transfer of 0 tokens in somebody else's name. Thieves make
 * them to an address that looks like one that the user knows, so that the user copies it from the history and pays the
 * thief.
 */
import { openAccountsStore } from '@/wallet/accountsStore';
import { type Transaction, TransactionType } from './types';

const database = () => openAccountsStore().db;

const isEmpty = ({ type, amount }: Transaction) =>
  type === TransactionType.TRANSFER_ASSSET && Number(amount ?? Number.NaN) === 0;

/**
 * Returns whether a record is a fake transfer of 0 tokens. Thieves create these so that their own address appears in
 * the user's history.
 *
 * Transfers that were sent from this wallet are genuine. The wallet's own record of such a transfer has a `handOver`
 * field. Once the chain's record has replaced the wallet's own, an `OwnEmptyTransfer` record marks the transfer as
 * genuine.
 */
export const isFake = (record: Transaction): boolean =>
  isEmpty(record) &&
  !database().objectForKey('Transaction', record.hash)?.handOver &&
  !database().objectForKey('OwnEmptyTransfer', record.hash);

/**
 * Remembers genuine transfers of 0 tokens, so that `isFake` still recognises them after the chain's records have
 * replaced the wallet's own. `records` mustn't contain fakes. Must be called inside a write block of the database.
 */
export function noteEmptyTransfers(records: readonly Transaction[]) {
  for (const { hash } of records.filter(isEmpty)) database().save('OwnEmptyTransfer', { hash });
}
