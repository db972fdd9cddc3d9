/** An address's history, in one form for all chains. Amounts are whole base units. */
import type { Ticker } from '../../wallet-sdk/coins.ts';
import type { Blocks } from './blocks.ts';

export interface Token {
  /** As the wallet names it: a contract's address, a TRC10 number or a Beacon Chain symbol. */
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
  /** Booked, but without effect besides its fee. */
  failed?: boolean;
  /** Memo of the Beacon Chain, destination tag of the XRP Ledger. */
  memo?: string;
  /** ETH and BSC; the price is in wei. */
  gas?: { nonce: number; limit: bigint; used: bigint; price: bigint };
  /** TRON: the bytes that cost nothing, and the energy of contract calls; what they burned is the fee. */
  resources?: { bandwidth: number; energy: number };
  resource?: 'BANDWIDTH' | 'ENERGY';
  votes?: { address: string; count: number }[];
  /** Contract calls: the method with its types, and the arguments. */
  call?: { method: string; values: string[] };
}

export interface HistoryPage {
  /** Newest first. */
  records: (ChainRecord & { confirmations: number })[];
  page: number;
  totalPages: number;
}

export interface HistoryQuery {
  /** A token's id, or the coin's ticker for what moved the coin itself; all assets without it. */
  asset?: string;
  /** From 1. */
  page?: number;
  limit?: number;
}

/** What every chain tells and does beside its node's interface. */
export interface Ledger {
  coin: Ticker;
  blocks: Blocks;
  /** Base units; of a token when its id is given. What has not been confirmed yet counts. */
  balance(address: string, token?: string): bigint;
  tokens(address: string): (Token & { balance: bigint })[];
  /** Oldest first. */
  records(address: string): ChainRecord[];
  record(hash: string): ChainRecord | undefined;
  /** Pays the address out of nowhere, in a block that is there at once. */
  fund(address: string, amount: bigint, token?: string): void;
  /** Forgets what waits for its block. */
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
