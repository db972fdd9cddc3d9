/**
 * The public API (version 2) of Blockbook, an indexer for blockchains, as its documentation describes it. Works for
 * every chain that offers the functions of `Indexed`.
 */
import type { Fault, LoggedRequest } from '../steering.ts';
import { type Answer, type BackEnd, Reply, type SandboxRequest } from '../types.ts';
import type { Blocks } from './blocks.ts';
import { pageOf } from './records.ts';
import { Refusal, refusing } from './refusal.ts';

type Json = Record<string, unknown>;

export interface Indexed<T extends { block: number }> {
  coin: string;
  blocks: Blocks;
  /** Returns an address's transactions in the order of their arrival. Throws a `Refusal` if the address isn't valid. */
  transactions(address: string, contract?: string): T[];
  find(id: string): T | undefined;
  idOf(transaction: T): string;
  toJson(transaction: T): Json;
  /** Returns the address's balances and how many transactions it has. */
  account(address: string, withTokens: boolean, contract?: string): Json;
  accept(hex: string): string;
  /** The suggested fee rate in coins: per kilobyte of a transaction, or per unit of gas on chains with gas. */
  advisedFee(): string;
  routes?: Record<string, Answer>;
}

/**
 * A fault for `steer`: the indexer has lost the connection to its node, and replies that the request failed or that a
 * transaction wasn't found. The node may still have received a transaction that was broadcast, so the wallet must not
 * treat this reply as a refusal.
 */
export function withoutNode({ path }: LoggedRequest): Fault {
  const reason = 'Post "http://127.0.0.1:8030": http: server closed idle connection';
  const [, id] = /\/tx\/(\w+)$/.exec(path) ?? [];
  return { after: new Reply(400, { error: id ? `Transaction '${id}' not found (${reason})` : reason }) };
}

const LEVELS = ['basic', 'tokens', 'tokenBalances', 'txids', 'txslight', 'txs'];
const WITH_IDS = LEVELS.indexOf('txids');

/** Returns the fields that say whether and where a transaction was mined. */
export const placeOf = (blocks: Blocks, { block, time }: { block: number; time: number }) => {
  const confirmations = blocks.confirmations(block);
  return {
    ...(confirmations > 0 && { blockHash: blocks.hash(block) }),
    blockHeight: confirmations > 0 ? block : -1,
    confirmations,
    blockTime: Math.floor(time / 1000),
  };
};

export function createBlockbook<T extends { block: number }>(prefix: string, chain: Indexed<T>): BackEnd {
  const { coin, blocks } = chain;

  const address = ({ params, query }: SandboxRequest) => {
    const { address = '' } = params;
    const contract = query.get('contract') ?? undefined;
    const level = LEVELS.indexOf(query.get('details') ?? 'txids');
    const account = chain.account(address, level > 0, contract);
    if (query.get('confirmedNonce') !== 'true') delete account.confirmedNonce;
    // At the level "basic", Blockbook doesn't look up pending transactions.
    if (level === 0) return { ...account, unconfirmedBalance: '0', unconfirmedTxs: 0 };
    if (level < WITH_IDS) return account;

    const all = chain.transactions(address, contract).toReversed();
    const isWaiting = ({ block }: T) => blocks.confirmations(block) === 0;
    const size = Math.min(Number(query.get('pageSize')) || 1000, 1000);
    const { items, page, totalPages } = pageOf(
      all.filter((one) => !isWaiting(one)).sort((a, b) => b.block - a.block),
      Number(query.get('page')) || 1,
      size,
    );
    // The first page contains all pending transactions, in addition to the requested number of mined ones.
    const shown = page === 1 ? [...all.filter(isWaiting), ...items] : items;
    const list = level === WITH_IDS ? { txids: shown.map(chain.idOf) } : { transactions: shown.map(chain.toJson) };
    return { page, totalPages, itemsOnPage: size, ...account, ...list };
  };

  const transaction = ({ params: { id = '' } }: SandboxRequest) => {
    const found = chain.find(id);
    if (!found) throw new Refusal(`Transaction '${id}' not found`);
    return chain.toJson(found);
  };

  const status = () => ({
    blockbook: {
      coin,
      version: '0.4.0',
      syncMode: true,
      inSync: true,
      inSyncMempool: true,
      bestHeight: blocks.height(),
    },
    backend: { chain: 'main', blocks: blocks.height(), bestBlockHash: blocks.hash(blocks.height()) },
  });

  const routes: Record<string, Answer> = {
    'GET /api/v2': status,
    'GET /api/v2/block-index/:height': ({ params }) => ({ blockHash: blocks.hash(Number(params.height)) }),
    'GET /api/v2/address/:address': address,
    'GET /api/v2/tx/:id': transaction,
    'GET /api/v2/sendtx/:hex': ({ params }) => ({ result: chain.accept(params.hex ?? '') }),
    'POST /api/v2/sendtx': ({ body }) => ({ result: chain.accept(String(body).trim()) }),
    'GET /api/v2/estimatefee/:blocks': () => ({ result: chain.advisedFee() }),
    ...chain.routes,
  };
  return {
    prefix,
    routes: Object.fromEntries(Object.entries(routes).map(([route, answer]) => [route, refusing(answer)])),
  };
}
