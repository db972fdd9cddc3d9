/** Blockbook for TRON: besides the usual, it tells what an account has frozen, voted and earned. */
import type { Answer, BackEnd } from '../types.ts';
import { createBlockbook, placeOf } from './blockbook.ts';
import type { TronLedger, TronRecord } from './tronLedger.ts';
import { readTransaction, splitTransaction } from './tronTransaction.ts';

/** `routes` are those of the node, which has the same address. */
export function createTronIndexer(ledger: TronLedger, routes: Record<string, Answer>): BackEnd {
  const { accounts, blocks } = ledger;

  const toJson = (record: TronRecord) => ({
    txid: record.hash,
    vin: [{ n: 0, addresses: record.from, isAddress: true }],
    vout: [{ n: 0, addresses: record.to, isAddress: record.to.length > 0, value: String(record.amount) }],
    ...placeOf(blocks, record),
    value: String(record.token ? 0 : record.amount),
    fees: String(record.fee),
  });

  function describe(address: string, withTokens: boolean, contract?: string) {
    const records = ledger.records(address);
    const account = ledger.account(address);
    const details = account && {
      frozenList: account.frozen.map(({ resource, amount, expires, receiver }) => ({
        type: resource,
        amount: Number(amount),
        freezeExpire: expires,
        ...(receiver && { delegateTo: receiver }),
      })),
      voteList: Object.fromEntries(account.votes.map(({ address, count }) => [address, count])),
      bandwidthTotal: accounts.limit(account, 'free') + accounts.limit(account, 'BANDWIDTH'),
      bandwidthUsed: accounts.used(account, 'free') + accounts.used(account, 'BANDWIDTH'),
      energyTotal: accounts.limit(account, 'ENERGY'),
      energyUsed: accounts.used(account, 'ENERGY'),
      allowance: accounts.rewards(account),
      lastWithdraw: account.lastWithdrawal,
    };
    const tokens = ledger.tokens(address).filter(({ id }) => !contract || id === contract);
    return {
      address,
      balance: String(account?.balance ?? 0),
      unconfirmedBalance: '0',
      unconfirmedTxs: records.filter(({ block }) => blocks.confirmations(block) === 0).length,
      txs: records.length,
      ...(details && { details }),
      ...(withTokens && {
        tokens: tokens.map(({ id, name, symbol, decimals, balance }) => ({
          type: /^\d+$/.test(id) ? 'TRC10' : 'TRC20',
          id,
          name,
          symbol,
          decimals,
          balance: String(balance),
        })),
      }),
    };
  }

  return createBlockbook<TronRecord>('/node/tron', {
    coin: 'TRX',
    blocks,
    transactions: (address, contract) =>
      ledger.records(address).filter(({ token }) => !contract || token?.id === contract),
    find: ledger.record,
    idOf: ({ hash }) => hash,
    toJson,
    account: describe,
    accept(hex) {
      const { hex: raw, signatures } = splitTransaction(hex);
      return ledger.accept(readTransaction(raw, signatures));
    },
    advisedFee: () => '0.001',
    routes,
  });
}
