/** The transaction history of an address, in one format for all chains. Amounts are in base units. */
import type { Ticker } from '../../wallet-sdk/coins.ts';
import type { Blocks } from './blocks.ts';

export interface Token {
  /** The id that the wallet uses: a contract's address, a TRC10 number or a Beacon Chain symbol. */
  id: string;
  name: string;
  symbol: string;
  decimals: number;
}

export interface ChainRecord {
  hash: string;
  kind: 'transfer' | 'vote' | 'freeze' | 'unfreeze' | 'rewards' | 'contract';
  /** Absent for the chain's own coin. */
  token?: Token;
  amount: bigint;
  from: string[];
  to: string[];
  fee: bigint;
  /** Milliseconds since 1970. */
  time: number;
  block: number;
  /** The transaction was mined, but did nothing except cost its fee. */
  failed?: boolean;
  /** Memo on the BNB Beacon Chain, destination tag on the XRP Ledger. */
  memo?: string;
  /** Only for ETH and BSC. The price is in wei per unit of gas. */
  gas?: { nonce: number; limit: bigint; used: bigint; price: bigint };
  /**
   * Only for TRON: the bytes paid with bandwidth, and the energy used by a contract call. TRX burned for missing
   * bandwidth or energy is in `fee`.
   */
  resources?: { bandwidth: number; energy: number };
  resource?: 'BANDWIDTH' | 'ENERGY';
  votes?: { address: string; count: number }[];
  /** Only for contract calls: the method with its parameter types, and the arguments. */
  call?: { method: string; values: string[] };
}

export interface HistoryPage {
  /** Newest first. */
  records: (ChainRecord & { confirmations: number })[];
  page: number;
  totalPages: number;
}

export interface HistoryQuery {
  /**
   * A token's id, or the coin's ticker for transfers of the coin itself. If `asset` is missing, the history contains
   * all assets.
   */
  asset?: string;
  /** The first page is 1. */
  page?: number;
  limit?: number;
}

/** Functions that the sandbox has for every chain, independent of the API of the chain's nodes. */
export interface Ledger {
  coin: Ticker;
  blocks: Blocks;
  /**
   * Returns the address's balance of the coin, or of the token with the id `token`, in base units. Pending transactions
   * are included.
   */
  balance(address: string, token?: string): bigint;
  tokens(address: string): (Token & { balance: bigint })[];
  /** Returns the address's transactions, oldest first. */
  records(address: string): ChainRecord[];
  record(hash: string): ChainRecord | undefined;
  /** Creates coins and pays them to the address. The payment is confirmed at once. */
  fund(address: string, amount: bigint, token?: string): void;
  /** Forgets all pending transactions. Missing on chains that change balances as soon as a transaction arrives. */
  lose?(): void;
}

export function pageOf<T>(items: T[], page: number, limit: number) {
  const totalPages = Math.max(1, Math.ceil(items.length / limit));
  return { items: items.slice((page - 1) * limit, page * limit), page, totalPages };
}

export function historyPage(ledger: Ledger, address: string, query: HistoryQuery): HistoryPage {
  const { asset, page = 1, limit = 20 } = query;
  const wanted = asset?.toLowerCase();
  const found = ledger
    .records(address)
    .filter(({ token }) => !wanted || (token?.id ?? ledger.coin).toLowerCase() === wanted)
    .reverse()
    .sort((a, b) => b.time - a.time);
  const { items, totalPages } = pageOf(found, page, limit);
  const records = items.map((record) => ({ ...record, confirmations: ledger.blocks.confirmations(record.block) }));
  return { records, page, totalPages };
}
