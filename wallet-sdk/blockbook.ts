/** Client of Blockbook's public API v2, the indexer that serves as node of the UTXO chains, ETH and BSC. */
import { baseUnits } from './amounts.ts';
import { type Json, list, record, text, unreadable } from './answers.ts';
import type { ChainContext, Found } from './chain.ts';
import { HttpError, type HttpRequest, isRefusal, NoAnswer, Refused } from './http.ts';

/** An unspent output of an address. */
export interface UnspentOutput {
  txid: string;
  index: number;
  amount: bigint;
  confirmations: number;
  coinbase: boolean;
}

export interface IndexedTransaction {
  id: string;
  confirmations: number;
  /** Addresses whose coins it spends. */
  from: string[];
  /** UTXO chains: the coins that it spends. */
  inputs: { txid: string; index: number }[];
  /** UTXO chains: whether a transaction in a block has spent each of its outputs. */
  spent: boolean[];
  /** UTXO chains: its bytes in hexadecimal. */
  hex: string;
  /** ETH and BSC, like all that follows: the address called or paid, and the wei that move to it. */
  to: string;
  value: bigint;
  nonce: bigint;
  /** What its gas may cost at most. */
  maxFee: bigint;
  tokenTransfers: { contract: string; from: string; to: string; value: bigint }[];
}

export interface IndexedAddress {
  balance: bigint;
  /** UTXO chains: negative while own transfers are unconfirmed. */
  unconfirmedBalance: bigint;
  unconfirmedTxs: number;
  /** ETH and BSC, like all that follows: the next number. Newer servers count what waits, older ones only what is mined. */
  nonce: bigint;
  /** The one after the last mined; older servers don't tell. */
  confirmedNonce?: bigint;
  isContract: boolean;
  tokens: { contract: string; balance: bigint }[];
  /** Newest first, the unconfirmed ones before all others. */
  transactions: IndexedTransaction[];
}

/**
 * How indexers answer for what they don't have. In brackets they add why they couldn't look it up; only that the node
 * itself has no such transaction (-5) is an answer.
 */
const NOT_FOUND = /not found$|not found \(-5:/;
/** Nodes refuse what they have. */
const ALREADY_KNOWN = /already|known transaction/i;
/** A failure between indexer and node is a refusal to the indexer, though the node may have taken the transaction. */
const NODE_SILENT =
  /timeout|deadline exceeded|\bEOF\b|connection re|broken pipe|idle connection|\b50[234] (bad|service|gateway)/i;

const reasonOf = (error: unknown) => {
  const { error: reason } = (error instanceof HttpError && (error.body as { error?: unknown } | null)) || {};
  return typeof reason === 'string' ? reason : JSON.stringify(reason ?? '');
};

/** Of an address's transactions; indexers tell no more at once. */
export const MAX_TRANSACTIONS = 1000;

export function createBlockbook({ node, request }: ChainContext) {
  const ask = (path: string, question?: HttpRequest) => request(`${node}/api/v2${path}`, question);

  return {
    /** `details` is how much to tell, in Blockbook's own words. */
    async address(address: string, details: 'basic' | 'tokenBalances' | 'txs', pageSize = 1): Promise<IndexedAddress> {
      const query = `details=${details}&pageSize=${pageSize}&confirmedNonce=true`;
      const answer = record(await ask(`/address/${encodeURIComponent(address)}?${query}`));
      if (bare(text(answer.address)) !== bare(address)) throw unreadable();
      return {
        balance: baseUnits(answer.balance, 'balance'),
        unconfirmedBalance: signedUnits(answer.unconfirmedBalance ?? 0),
        unconfirmedTxs: count(answer.unconfirmedTxs),
        nonce: baseUnits(answer.nonce ?? 0, 'nonce'),
        confirmedNonce: answer.confirmedNonce === undefined ? undefined : baseUnits(answer.confirmedNonce, 'nonce'),
        isContract: Boolean(answer.contractInfo),
        tokens: list(answer.tokens).map((token) => ({
          contract: text(token.contract),
          balance: baseUnits(token.balance ?? 0, 'balance'),
        })),
        transactions: list(answer.transactions).map(readTransaction),
      };
    },

    async unspent(address: string): Promise<UnspentOutput[]> {
      return list(await ask(`/utxo/${encodeURIComponent(address)}`)).map((output) => ({
        txid: transactionId(output.txid),
        index: count(output.vout),
        amount: baseUnits(output.value),
        confirmations: count(output.confirmations),
        coinbase: output.coinbase === true,
      }));
    },

    async transaction(id: string): Promise<IndexedTransaction> {
      return readTransaction(record(await ask(`/tx/${id}`)));
    },

    async find(id: string): Promise<Found | undefined> {
      try {
        const { txid, confirmations, blockHeight, ethereumSpecific } = record(await ask(`/tx/${id}`));
        if (txid !== id) throw unreadable();
        const isFailed = record(ethereumSpecific ?? {}).status === 0;
        return { block: count(confirmations) > 0 ? count(blockHeight) : null, isFailed };
      } catch (error) {
        if (NOT_FOUND.test(reasonOf(error))) return undefined;
        throw error;
      }
    },

    async submit(hex: string): Promise<void> {
      try {
        const answer = record(await ask('/sendtx/', { headers: { 'Content-Type': 'text/plain' }, body: hex }));
        if (answer.error) throw new Refused('The network refused the transaction');
        text(answer.result);
      } catch (error) {
        const reason = isRefusal(error) ? reasonOf(error) : '';
        if (ALREADY_KNOWN.test(reason)) return;
        if (NODE_SILENT.test(reason)) throw new NoAnswer('The node behind the indexer gave no answer');
        throw error;
      }
    },
  };
}

/** For comparing: some servers write addresses with a prefix, or with other capitals. */
const bare = (address: string) => address.toLowerCase().replace('bitcoincash:', '');

function readTransaction(answer: Json): IndexedTransaction {
  const { nonce = 0, gasPrice = 0, gasLimit = 0 } = record(answer.ethereumSpecific ?? {});
  return {
    id: text(answer.txid),
    confirmations: count(answer.confirmations),
    from: list(answer.vin).flatMap(({ addresses }) => texts(addresses)),
    inputs: list(answer.vin).flatMap(({ txid, vout }) => (txid ? { txid: text(txid), index: count(vout) } : [])),
    spent: list(answer.vout).map(({ spent }) => spent === true),
    hex: text(answer.hex ?? ''),
    to: list(answer.vout).flatMap(({ addresses }) => texts(addresses))[0] ?? '',
    value: baseUnits(answer.value ?? 0, 'value'),
    nonce: baseUnits(nonce, 'nonce'),
    maxFee: baseUnits(gasPrice, 'gas price') * baseUnits(gasLimit, 'gas limit'),
    tokenTransfers: list(answer.tokenTransfers).map((transfer) => ({
      contract: text(transfer.contract ?? transfer.token),
      from: text(transfer.from),
      to: text(transfer.to),
      value: baseUnits(transfer.value ?? 0, 'value'),
    })),
  };
}

const texts = (value: unknown): string[] => (Array.isArray(value) ? value.map(text) : []);

function transactionId(value: unknown): string {
  if (!/^[0-9a-f]{64}$/.test(text(value))) throw unreadable();
  return text(value);
}

function count(value: unknown): number {
  if (!Number.isSafeInteger(value ?? 0) || Number(value ?? 0) < 0) throw unreadable();
  return Number(value ?? 0);
}

function signedUnits(value: unknown): bigint {
  const digits = String(value);
  return digits.startsWith('-') ? -baseUnits(digits.slice(1), 'balance') : baseUnits(value, 'balance');
}
