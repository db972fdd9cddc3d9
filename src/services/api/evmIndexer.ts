/** Reads accounts on ETH and BSC from their indexers, and calculates the pending part of a balance. */

import type { CoinId } from '@wallet-sdk/coins';
import { requestData } from '@wallet-sdk/http';
import { BigNumber } from 'bignumber.js';
import { profileOf } from '@/config/coins';
import { isMainToken } from '@/utils/assets';
import { validateId } from '@/utils/texts';

type Party = { addresses?: string[] | null };

/** Amounts are in base units. */
export interface EvmTransaction {
  confirmations: number;
  value: string;
  vin: Party[];
  vout: Party[];
  tokenTransfers?: { from: string; to: string; token?: string; contract?: string; value: string }[];
  ethereumSpecific?: { nonce?: number; gasPrice?: string | number; gasLimit?: string | number };
}

export interface EvmAccount {
  address: string;
  balance: string;
  /** The nonce of the address's next transaction if pending ones aren't counted. Older servers don't send this. */
  confirmedNonce?: string;
  unconfirmedTxs?: number;
  /** Newest first. */
  transactions?: EvmTransaction[];
  tokens?: { contract: string; balance?: string; decimals?: number; name?: string; symbol?: string; type?: string }[];
}

const nonceOf = ({ ethereumSpecific }: EvmTransaction) => Number(ethereumSpecific?.nonce);

/** Fetches an account with its tokens. The result contains transactions only if some are pending. */
export async function fetchEvmAccount(family: CoinId<'evm'>, address: string): Promise<EvmAccount> {
  const url = `${profileOf(family).node}/api/v2/address/${encodeURIComponent(address)}`;
  const ask = async (details: string) => {
    const answer = await requestData<EvmAccount>(`${url}?details=${details}&confirmedNonce=true`);
    if (!validateId(answer.address, address)) throw new Error('The indexer answered for another address');
    return answer;
  };
  const known = await ask('tokenBalances');
  const waiting = known.unconfirmedTxs ?? 0;
  // Requests more transactions than the first answer reported as pending, because new ones may arrive between the two
  // requests.
  const account = waiting > 0 ? await ask(`txs&pageSize=${waiting + 10}`) : known;
  if (!/^\d+$/.test(account.balance)) throw new Error('The indexer answered no balance');
  // The indexer may list a pending transaction for hours after another one with the same nonce was mined. These
  // transactions are left out.
  const { transactions = [], confirmedNonce } = account;
  const own = transactions.filter(({ vin }) => validateId(vin[0]?.addresses?.[0], address));
  const mined = own.filter(({ confirmations }) => confirmations > 0).map(nonceOf);
  const next = Number(confirmedNonce ?? Math.max(-1, ...mined) + 1);
  const isReplaced = (one: EvmTransaction) => one.confirmations === 0 && own.includes(one) && nonceOf(one) < next;
  return { ...account, transactions: transactions.filter((one) => !isReplaced(one)) };
}

/**
 * Leaves out replaced transactions, because an indexer may still list them. Of several pending ones with the same
 * sender and nonce, only the newest is kept.
 */
function withoutReplaced(transactions: readonly EvmTransaction[]) {
  const seen = new Set<string>();
  return transactions.filter(({ vin, ethereumSpecific }) => {
    const key = `${vin[0]?.addresses?.[0]}/${ethereumSpecific?.nonce}`;
    const isReplaced = ethereumSpecific?.nonce !== undefined && seen.has(key);
    seen.add(key);
    return !isReplaced;
  });
}

/**
 * Returns the sum of all pending changes of a balance, in base units of the asset. Negative if more goes out than comes
 * in. Gas counts with the highest amount that it may cost.
 */
export function getUnconfirmedBalance(
  address: string,
  assetId: string,
  transactions: readonly EvmTransaction[] = [],
): BigNumber {
  const isOwn = (other?: string) => validateId(other, address);
  const change = (from: string | undefined, to: string | undefined, value: string, cost: BigNumber.Value = 0) => {
    if (isOwn(from) === isOwn(to)) return new BigNumber(0);
    return isOwn(from) ? new BigNumber(value).plus(cost).negated() : new BigNumber(value);
  };
  const waiting = withoutReplaced(transactions.filter(({ confirmations }) => confirmations === 0));
  const changes = waiting.flatMap(({ vin, vout, value, tokenTransfers = [], ethereumSpecific }) => {
    if (!isMainToken(assetId)) {
      const ofToken = tokenTransfers.filter(({ token, contract }) => validateId(token ?? contract, assetId));
      return ofToken.map((transfer) => change(transfer.from, transfer.to, transfer.value));
    }
    const { gasPrice = 0, gasLimit = 0 } = ethereumSpecific ?? {};
    const gas = new BigNumber(gasPrice).times(gasLimit);
    return change(vin[0]?.addresses?.[0], vout[0]?.addresses?.[0], value, gas);
  });
  return BigNumber.sum(0, ...changes);
}
