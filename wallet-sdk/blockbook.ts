/** Client of Blockbook's public API v2, the indexer that serves as node of the UTXO chains, ETH and BSC. */
import { baseUnits } from './amounts.ts';
import { type Json, list, record, text, unreadable } from './answers.ts';
import type { ChainContext, Found } from './chain.ts';
import { HttpError, type HttpRequest, isRefusal, NoAnswer, Refused } from './http.ts';

/** An unspent output (UTXO) of an address, as the indexer lists it. */
export interface IndexedUtxo {
  txid: string;
  index: number;
  amount: bigint;
  confirmations: number;
  coinbase: boolean;
}

export interface IndexedTransaction {
  id: string;
  confirmations: number;
  /** Addresses of the senders. */
  from: string[];
  /** UTXO chains: the outputs of earlier transactions that this transaction spends. */
  inputs: { txid: string; index: number }[];
  /** UTXO chains: for each output of this transaction, whether a mined transaction has spent it. */
  spent: boolean[];
  /** UTXO chains: the transaction's bytes in hexadecimal. */
  hex: string;
  /**
   * This field and all below are used for ETH and BSC only. `to` is the address that is called or paid, and `value` is
   * the amount that it gets, in wei.
   */
  to: string;
  value: bigint;
  nonce: bigint;
  /** The most that the gas can cost, in wei. */
  maxFee: bigint;
  tokenTransfers: { contract: string; from: string; to: string; value: bigint }[];
}

export interface IndexedAddress {
  balance: bigint;
  /** UTXO chains: the amount by which pending transactions will raise the balance. Negative if they will lower it. */
  unconfirmedBalance: bigint;
  unconfirmedTxs: number;
  /**
   * The next nonce, for ETH and BSC only, like the three fields after it. Newer servers include pending transactions in
   * this nonce, older ones count only mined transactions.
   */
  nonce: bigint;
  /** The next nonce if only mined transactions count. Older servers don't return it. */
  confirmedNonce?: bigint;
  isContract: boolean;
  tokens: { contract: string; balance: bigint }[];
  /** Newest first. Pending transactions come before all others. */
  transactions: IndexedTransaction[];
}

/**
 * Errors that mean that neither the indexer nor its node has a transaction. The indexer may add the node's own error in
 * brackets. There, only the code -5 means "not found"; any other code means that the lookup failed.
 */
const NOT_FOUND = /not found$|not found \(-5:/;
/**
 * Errors for a transaction that the node already has. They count as success, because the transaction has been
 * broadcast.
 */
const ALREADY_KNOWN = /already|known transaction/i;
/**
 * Errors of the connection between the indexer and its node. The indexer reports them as a refusal, but the node may
 * have accepted the transaction.
 */
const NODE_SILENT =
  /timeout|deadline exceeded|\bEOF\b|connection re|broken pipe|idle connection|\b50[234] (bad|service|gateway)/i;

const reasonOf = (error: unknown) => {
  const { error: reason } = (error instanceof HttpError && (error.body as { error?: unknown } | null)) || {};
  return typeof reason === 'string' ? reason : JSON.stringify(reason ?? '');
};

/** The most transactions of an address that an indexer returns at once. */
export const MAX_TRANSACTIONS = 1000;

export function createBlockbook({ node, request }: ChainContext) {
  const ask = (path: string, question?: HttpRequest) => request(`${node}/api/v2${path}`, question);

  return {
    /** Fetches the state of an address. `details` is Blockbook's parameter for how much to return. */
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

    async utxos(address: string): Promise<IndexedUtxo[]> {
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

/** Normalises an address for comparison. Some servers add a prefix, or use different upper and lower case. */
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
