/** What the indexers of ETH and BSC know of an address, and what of its balance still moves. */

import type { CoinId } from '@wallet-sdk/coins';
import { requestData } from '@wallet-sdk/http';
import { BigNumber } from 'bignumber.js';
import { profileOf } from '@/config/coins';
import { isMainToken } from '@/utils/assets';
import { validateId } from '@/utils/texts';

type Party = { addresses?: string[] | null };

/** Amounts are whole base units. */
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
  /** Of the address's next transaction, when all that waits is left out. Older servers don't tell. */
  confirmedNonce?: string;
  unconfirmedTxs?: number;
  /** Newest first. */
  transactions?: EvmTransaction[];
  tokens?: { contract: string; balance?: string; decimals?: number; name?: string; symbol?: string; type?: string }[];
}

const nonceOf = ({ ethereumSpecific }: EvmTransaction) => Number(ethereumSpecific?.nonce);

/** With the transactions that wait for a block, and with the tokens when they are asked for. */
export async function fetchEvmAccount(
  family: CoinId<'evm'>,
  address: string,
  withTokens: boolean,
): Promise<EvmAccount> {
  const url = `${profileOf(family).node}/api/v2/address/${encodeURIComponent(address)}`;
  const ask = async (details: string) => {
    const answer = await requestData<EvmAccount>(`${url}?details=${details}&confirmedNonce=true`);
    if (!validateId(answer.address, address)) throw new Error('The indexer answered for another address');
    return answer;
  };
  const known = await ask('tokenBalances');
  const waiting = known.unconfirmedTxs ?? 0;
  // Others may arrive between the two requests.
  const account = withTokens || waiting > 0 ? await ask(`txs&pageSize=${waiting + 10}`) : known;
  if (!/^\d+$/.test(account.balance)) throw new Error('The indexer answered no balance');
  // It may go on listing, for hours, what another transaction with its number has overtaken.
  const { transactions = [], confirmedNonce } = account;
  const own = transactions.filter(({ vin }) => validateId(vin[0]?.addresses?.[0], address));
  const mined = own.filter(({ confirmations }) => confirmations > 0).map(nonceOf);
  const next = Number(confirmedNonce ?? Math.max(-1, ...mined) + 1);
  const isOvertaken = (one: EvmTransaction) => one.confirmations === 0 && own.includes(one) && nonceOf(one) < next;
  return { ...account, transactions: transactions.filter((one) => !isOvertaken(one)) };
}

/** An indexer may go on listing transactions that were replaced: of those with one nonce the newest counts. */
function withoutReplaced(transactions: readonly EvmTransaction[]) {
  const seen = new Set<string>();
  return transactions.filter(({ vin, ethereumSpecific }) => {
    const key = `${vin[0]?.addresses?.[0]}/${ethereumSpecific?.nonce}`;
    const isReplaced = ethereumSpecific?.nonce !== undefined && seen.has(key);
    seen.add(key);
    return !isReplaced;
  });
}

/** The signed sum of what waits for a block, in base units of the asset; gas counts with the most that it may cost. */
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
