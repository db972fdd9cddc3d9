/**
 * Calculates what an ETH or BSC address can spend, and its next nonce. The indexer's data is completed by the
 * transactions that this wallet has sent since.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { baseUnits } from '../amounts.ts';
import type { IndexedAddress, IndexedTransaction } from '../blockbook.ts';
import type { SignedTransaction } from '../chain.ts';
import { decodeSigned } from './transaction.ts';

type Movement = Pick<IndexedTransaction, 'nonce' | 'value' | 'maxFee' | 'tokenTransfers'>;

/** Selector and size, in bytes, of a call of "transfer(address,uint256)". */
const TRANSFER = { selector: 'a9059cbb', size: 68 };

/** Returns what a transaction sent from this wallet will move, because the indexer may not list it yet. */
function readSent({ rawTX }: SignedTransaction, sender: string): Movement {
  const { nonce, value, gasPrice, gasLimit, to, data } = decodeSigned(hexToBytes(rawTX));
  const call = bytesToHex(data);
  const isTransfer = data.length === TRANSFER.size && call.startsWith(TRANSFER.selector);
  const [receiver, amount] = [`0x${call.slice(32, 72)}`, `0x${call.slice(72)}`];
  const transfer = () => ({ contract: `0x${bytesToHex(to)}`, from: sender, to: receiver, value: BigInt(amount) });
  return { nonce, value, maxFee: gasPrice * gasLimit, tokenTransfers: isTransfer ? [transfer()] : [] };
}

/** Returns the nonce after the last mined transaction. */
export function firstOpenNonce({ confirmedNonce, transactions }: IndexedAddress, sender: string): bigint {
  const mined = transactions.filter(({ confirmations, from }) => confirmations > 0 && same(from[0], sender));
  return confirmedNonce ?? mined.reduce((next, { nonce }) => (nonce >= next ? nonce + 1n : next), 0n);
}

/** Returns an address's next nonce and its balances. What pending transactions will move or burn isn't spendable. */
export function readSender(
  account: IndexedAddress,
  sender: string,
  sent: readonly SignedTransaction[],
  chosenNonce?: string,
) {
  const waiting = account.transactions.filter(({ confirmations }) => confirmations === 0);
  // The indexer still lists transactions that were replaced. Newer transactions come later in this list, so that only
  // the newest of each nonce stays in the map below.
  const own: Movement[] = [
    ...waiting.filter(({ from }) => same(from[0], sender)).reverse(),
    ...sent.map((transaction) => readSent(transaction, sender)),
  ];
  const firstOpen = firstOpenNonce(account, sender);
  const open = new Map(own.filter(({ nonce }) => nonce >= firstOpen).map((movement) => [movement.nonce, movement]));
  let nonce = account.confirmedNonce ?? account.nonce;
  while (open.has(nonce)) nonce++;
  if (chosenNonce) nonce = baseUnits(chosenNonce, 'nonce');
  // The coins of the transaction that is replaced become available again.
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
