/**
 * Calculates what an ETH or BSC address can spend, and its next nonce. Adds the transactions that this wallet has just
 * sent to the indexer's data, because the indexer may not list them yet.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { baseUnits } from '../amounts.ts';
import type { IndexedAddress, IndexedTransaction } from '../blockbook.ts';
import type { SignedTransaction } from '../chain.ts';
import { decodeSigned } from './transaction.ts';

type Movement = Pick<IndexedTransaction, 'nonce' | 'value' | 'maxFee' | 'tokenTransfers'>;

/** How a call of "transfer(address,uint256)" is recognised: its first four bytes, and its size in bytes. */
const TRANSFER = { selector: 'a9059cbb', size: 68 };

/**
 * Returns the amounts that a transaction sent from this wallet will move. These amounts are read from the transaction
 * itself, because the indexer may not list the transaction yet.
 */
function readSent({ rawTX }: SignedTransaction, sender: string): Movement {
  const { nonce, value, gasPrice, gasLimit, to, data } = decodeSigned(hexToBytes(rawTX));
  const call = bytesToHex(data);
  const isTransfer = data.length === TRANSFER.size && call.startsWith(TRANSFER.selector);
  const transfer = () => ({
    contract: `0x${bytesToHex(to)}`,
    from: sender,
    to: `0x${call.slice(32, 72)}`,
    value: BigInt(`0x${call.slice(72)}`),
  });
  return { nonce, value, maxFee: gasPrice * gasLimit, tokenTransfers: isTransfer ? [transfer()] : [] };
}

/** Returns the first nonce after those of all mined transactions. */
export function firstOpenNonce({ confirmedNonce, transactions }: IndexedAddress, sender: string): bigint {
  const mined = transactions.filter(({ confirmations, from }) => confirmations > 0 && same(from[0], sender));
  return confirmedNonce ?? mined.reduce((next, { nonce }) => (nonce >= next ? nonce + 1n : next), 0n);
}

/**
 * Returns an address's next nonce and its balances. The amounts and the gas of pending transactions don't count as
 * spendable.
 */
export function readSender(
  account: IndexedAddress,
  sender: string,
  sent: readonly SignedTransaction[],
  chosenNonce?: string,
) {
  const waiting = account.transactions.filter(({ confirmations }) => confirmations === 0);
  // The indexer still lists pending transactions that were replaced. `own` is sorted from old to new, so that in the
  // map `open` the newest transaction of each nonce overwrites the older ones.
  const own: Movement[] = [
    ...waiting.filter(({ from }) => same(from[0], sender)).reverse(),
    ...sent.map((transaction) => readSent(transaction, sender)),
  ];
  const firstOpen = firstOpenNonce(account, sender);
  const open = new Map(own.filter(({ nonce }) => nonce >= firstOpen).map((movement) => [movement.nonce, movement]));
  let nonce = account.confirmedNonce ?? account.nonce;
  while (open.has(nonce)) nonce++;
  if (chosenNonce) nonce = baseUnits(chosenNonce, 'nonce');
  // If the new transaction replaces a pending one with the same nonce, the coins reserved for the pending one become
  // available again.
  open.delete(nonce);

  const leaving = [...open.values()];
  return {
    nonce,
    coin: {
      balance: account.balance,
      spendable: account.balance - sum(leaving.map(({ value, maxFee }) => value + maxFee)),
      arriving: sum(waiting.filter(({ to }) => same(to, sender)).map(({ value }) => value)),
    },
    token(contract: string) {
      const moved = (transactions: readonly Movement[], end: 'from' | 'to') =>
        sum(
          transactions
            .flatMap(({ tokenTransfers }) => tokenTransfers)
            .filter((transfer) => same(transfer.contract, contract) && same(transfer[end], sender))
            .map(({ value }) => value),
        );
      const balance = account.tokens.find((token) => same(token.contract, contract))?.balance ?? 0n;
      return { balance, spendable: balance - moved(leaving, 'from'), arriving: moved(waiting, 'to') };
    },
  };
}

export const same = (one: string | undefined, other: string) => one?.toLowerCase() === other.toLowerCase();
const sum = (values: bigint[]) => values.reduce((total, value) => total + value, 0n);
