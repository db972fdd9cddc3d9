/**
 * Blockbook (an indexer) for TRON. In addition to the usual data, it reports an account's resources, frozen TRX, votes
 * and rewards.
 */
import { utils } from 'tronweb';
import type { Answer, BackEnd } from '../types.ts';
import { createBlockbook, placeOf } from './blockbook.ts';
import { Refusal } from './refusal.ts';
import type { Resource, TronAccount } from './tronAccounts.ts';
import type { TronLedger, TronRecord } from './tronLedger.ts';
import { readTransaction, splitTransaction } from './tronTransaction.ts';

/** `routes` are the routes of the TRON node, which shares its URL with this indexer. */
export function createTronIndexer(ledger: TronLedger, routes: Record<string, Answer>): BackEnd {
  const { accounts, blocks } = ledger;

  // Shows a record as one input and one output. For a token, the output holds the amount in the
  // token's units while the outer `value`, which counts TRX, is 0. A record without receivers,
  // such as freezing for oneself, has an output with `isAddress` false.
  const toJson = (record: TronRecord) => ({
    txid: record.hash,
    vin: [{ n: 0, addresses: record.from, isAddress: true }],
    vout: [{ n: 0, addresses: record.to, isAddress: record.to.length > 0, value: String(record.amount) }],
    ...placeOf(blocks, record),
    value: String(record.token ? 0 : record.amount),
    fees: String(record.fee),
  });

  // Leaves out `delegateTo` if the owner keeps the resources.
  const describeFrozen = ({ frozen }: TronAccount) => ({
    frozenList: frozen.map(({ resource, amount, expires, receiver }) => ({
      type: resource,
      amount: Number(amount),
      freezeExpire: expires,
      ...(receiver && { delegateTo: receiver }),
    })),
  });

  // Mixes two views of freezing: the limits count resources that the account receives, also from
  // others, while the staked balances count what it froze itself. An owner who delegates the
  // energy of 200 TRX still has a staked balance of 200,000,000 sun, but gets no energy from it.
  function describeResources(account: TronAccount) {
    const { limit, left } = accounts;
    const staked = (resource: Resource) =>
      String(account.frozen.reduce((sum, one) => sum + (one.resource === resource ? one.amount : 0n), 0n));
    return {
      availableStakedBandwidth: left(account, 'BANDWIDTH'),
      totalStakedBandwidth: limit(account, 'BANDWIDTH'),
      availableFreeBandwidth: left(account, 'free'),
      totalFreeBandwidth: limit(account, 'free'),
      availableEnergy: left(account, 'ENERGY'),
      totalEnergy: limit(account, 'ENERGY'),
      stakingInfo: {
        stakedBalanceEnergy: staked('ENERGY'),
        stakedBalanceBandwidth: staked('BANDWIDTH'),
        totalVotingPower: String(accounts.power(account)),
        availableVotingPower: String(accounts.power(account) - accounts.votesOf(account)),
        votes: account.votes.map(({ address, count }) => ({ address, voteCount: String(count) })),
        unclaimedReward: String(accounts.rewards(account)),
        latestWithdrawTime: Math.floor(account.lastWithdrawal / 1000),
      },
    };
  }

  // Describes an address even if it has no account yet: the balance is then 0, and resources and
  // frozen amounts are left out. `contract` narrows down only the tokens, not the number of
  // transactions.
  function describe(address: string, withTokens: boolean, contract?: string) {
    // Throws a `Refusal` if the address is invalid. It also books any starting coins that are due,
    // so they are included in the counts.
    const records = ledger.records(address);
    const account = ledger.account(address);
    if (contract && !utils.address.isAddress(contract)) throw new Refusal(`Invalid contract filter '${contract}'`);
    // Ids made up only of digits are TRC10 tokens. They are dropped because everything in this
    // list is reported as TRC20.
    const tokens = ledger.tokens(address).filter(({ id }) => !/^\d+$/.test(id) && (!contract || id === contract));
    return {
      address,
      balance: String(account?.balance ?? 0),
      unconfirmedBalance: '0',
      unconfirmedTxs: records.filter(({ block }) => blocks.confirmations(block) === 0).length,
      txs: records.length,
      ...(account && {
        chainExtraData: { payloadType: 'tron', payload: describeResources(account) },
        // The sandbox's TRON still has the old way of freezing, in which each frozen amount has an end time.
        details: describeFrozen(account),
      }),
      ...(withTokens && {
        tokens: tokens.map(({ id, name, symbol, decimals, balance }) => ({
          type: 'TRC20',
          contract: id,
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
    // With a contract given, transfers of TRX drop out too, since their records have no token.
    transactions: (address, contract) =>
      ledger.records(address).filter(({ token }) => !contract || token?.id === contract),
    find: ledger.record,
    idOf: ({ hash }) => hash,
    toJson,
    account: describe,
    // Separates the raw data from the signatures, because the ledger needs both: it checks the
    // signature before carrying out the transaction. A `Refusal` from the ledger passes through to
    // the caller.
    accept(hex) {
      const { hex: raw, signatures } = splitTransaction(hex);
      return ledger.accept(readTransaction(raw, signatures));
    },
    // A fixed answer that has no effect on what is charged: the ledger computes fees from a
    // transaction's bytes and energy.
    advisedFee: () => '0.001',
    routes,
  });
}
