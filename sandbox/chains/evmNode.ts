/** Blockbook (an indexer) for ETH and BSC. */
import { formatEther } from 'ethers';
import type { BackEnd } from '../types.ts';
import { createBlockbook, placeOf } from './blockbook.ts';
import { EVM_COINS, type EvmLedger, type EvmTransaction, transfersOf } from './evmLedger.ts';
import type { Token } from './records.ts';

/**
 * `toJson` tests for waiting first, since a pending transaction has no `failed` flag and would
 * otherwise be shown as mined.
 */
const MINED = 1;
const FAILED = 0;
const WAITING = -1;

const same = (one: string, other: string) => one.toLowerCase() === other.toLowerCase();

/**
 * Translates the ledger's transactions and accounts into Blockbook's JSON and hands these
 * functions to `createBlockbook`. Amounts are written as decimal strings, because wei values soon
 * exceed what a number holds exactly.
 */
export function createEvmNode(ledger: EvmLedger): BackEnd {
  const { coin, blocks, contracts } = ledger;
  const { tokenType: type, advisedGasPrice } = EVM_COINS[coin];
  const describe = ({ id, name, symbol, decimals }: Token) => ({ type, contract: id, name, symbol, decimals });
  // Execution sets `gasUsed` for failed transactions too, so these count as mined.
  const isWaiting = ({ gasUsed }: EvmTransaction) => gasUsed === undefined;

  function toJson(transaction: EvmTransaction) {
    const { id, from, to, value, data, nonce, gasPrice, gasLimit, gasUsed, failed } = transaction;
    const transfers = transfersOf(transaction);
    return {
      txid: id,
      vin: [{ n: 0, addresses: [from], isAddress: true }],
      vout: [{ value: String(value), n: 0, addresses: [to], isAddress: true }],
      ...placeOf(blocks, transaction),
      value: String(value),
      fees: String((gasUsed ?? 0n) * gasPrice),
      ...(transfers.length > 0 && {
        tokenTransfers: transfers.map(({ token, from, to, amount }) => ({
          ...describe(token),
          token: token.id,
          from,
          to,
          value: String(amount),
        })),
      }),
      ethereumSpecific: {
        status: isWaiting(transaction) ? WAITING : failed ? FAILED : MINED,
        nonce,
        gasLimit: Number(gasLimit),
        ...(gasUsed !== undefined && { gasUsed: Number(gasUsed) }),
        gasPrice: String(gasPrice),
        data,
      },
    };
  }

  // Starts at the account's next nonce and steps over those that its pending transactions use.
  // With 3 as the next nonce and 3, 4 and 6 pending, the result is 5, because the ledger accepts
  // transactions that leave a gap.
  function nextNonce(address: string, mined: number) {
    const used = ledger.transactions(address).filter((one) => isWaiting(one) && same(one.from, address));
    let next = mined;
    while (used.some(({ nonce }) => nonce === next)) next++;
    return next;
  }

  function account(address: string, withTokens: boolean, contract?: string) {
    const { balance, nonce } = ledger.account(address);
    const all = ledger.transactions(address);
    const waiting = all.filter(isWaiting);
    const token = [...contracts.values()].find(({ token }) => same(token.id, address))?.token;
    // `contract` narrows only the token list. The transaction counts and the nonce still cover the
    // whole account.
    const tokens = ledger.tokens(address).filter(({ id }) => !contract || same(id, contract));
    return {
      address,
      balance: String(balance),
      unconfirmedBalance: String(ledger.pending(address)),
      unconfirmedTxs: waiting.length,
      txs: all.length - waiting.length,
      nonTokenTxs: all.filter((one) => !isWaiting(one) && transfersOf(one).length === 0).length,
      // The first nonce that neither a mined nor a pending transaction uses.
      nonce: String(nextNonce(address, nonce)),
      confirmedNonce: String(nonce),
      ...(token && { contractInfo: { ...describe(token), standard: type } }),
      ...(withTokens &&
        tokens.length > 0 && {
          tokens: tokens.map((one) => ({
            ...describe(one),
            transfers: all.filter((transaction) => transfersOf(transaction).some(({ token }) => token.id === one.id))
              .length,
            balance: String(one.balance),
          })),
        }),
    };
  }

  return createBlockbook(`/node/${coin.toLowerCase()}`, {
    coin,
    blocks,
    // With a contract given, only transactions that move its token remain. A failed token transfer
    // drops out, since `transfersOf` returns nothing for it.
    transactions: (address, contract) =>
      ledger
        .transactions(address)
        .filter((one) => !contract || transfersOf(one).some(({ token }) => same(token.id, contract))),
    find: ledger.find,
    idOf: ({ id }) => id,
    toJson,
    account,
    accept: ledger.accept,
    // Gives the price per unit of gas in whole coins, not wei: 3 gwei becomes '0.000000003'.
    advisedFee: () => formatEther(advisedGasPrice),
  });
}
