/**
 * The payments, swaps and stakes that simulated users can make. Also counts how often the simulated chains contain each
 * of them.
 */
import type { ChainRecord, Chains } from '../sandbox/chains/index.ts';
import { DECIMALS } from '../sandbox/chains/tokens.ts';
import { TETHER_TOKEN_ADDRESS, ZEL_ADDRESS } from '../src/config/tokens.ts';
import { removeBCHPrefix } from '../src/utils/texts.ts';
import type { Ticker } from '../wallet-sdk/coins.ts';
import type { Operation } from './wallet.ts';

export const TICKERS = Object.keys(DECIMALS) as Ticker[];

const coin = (ticker: Ticker) => ({ ticker, precision: DECIMALS[ticker] });

/**
 * The payments, swaps and stakes that simulated users can make. The list has only a few amounts, so that users often
 * make equal payments.
 */
export const OPERATIONS: Operation[] = [
  ...TICKERS.flatMap((ticker) => ['1', '2'].map((amount) => ({ kind: 'pay' as const, ...coin(ticker), amount }))),
  { kind: 'pay', ticker: 'TRX', token: TETHER_TOKEN_ADDRESS, precision: 6, amount: '5' },
  { kind: 'pay', ticker: 'ETH', token: '0xdac17f958d2ee523a2206206994597c13d831ec7', precision: 6, amount: '5' },
  { kind: 'pay', ticker: 'BSC', token: '0x55d398326f99059ff775485246999027b3197955', precision: 18, amount: '5' },
  { kind: 'swap', ...coin('TRX'), amount: '700' },
  { kind: 'swap', ...coin('TRX'), amount: '800', zelFee: '35' },
  { kind: 'swap', ...coin('BTC'), amount: '0.01' },
  { kind: 'swap', ...coin('ETH'), amount: '0.5' },
  { kind: 'swap', ...coin('BSC'), amount: '2' },
  { kind: 'stake', ...coin('TRX'), amount: '50' },
  { kind: 'stake', ticker: 'TRX', token: ZEL_ADDRESS, precision: 6, amount: '60' },
];

export type Addresses = Record<'own' | 'other' | 'exchange', string>;

export function unitsOf({ amount, precision }: Pick<Operation, 'amount' | 'precision'>) {
  const [whole = '', part = ''] = amount.split('.');
  return BigInt(whole + part.padEnd(precision, '0'));
}

const same = (one = '', other = '') => one.toLowerCase() === other.toLowerCase();

/**
 * Returns whether the transaction was sent from the address. The simulated BCH chain stores addresses with a prefix,
 * which the wallet's addresses don't have.
 */
export const isSentBy = (address: string, { from }: ChainRecord) => from.map(removeBCHPrefix).includes(address);

export function countMade(
  chains: Chains,
  { kind, ticker, token, ...amounts }: Operation,
  { own, other, exchange }: Addresses,
) {
  const units = unitsOf(amounts);
  const isOwn = (record: ChainRecord) => !record.failed && isSentBy(own, record);
  const isPaid = (record: ChainRecord) => isOwn(record) && record.amount === units && same(record.token?.id, token);
  const isStaked = (record: ChainRecord) =>
    isOwn(record) &&
    (token
      ? Boolean(record.call?.method.startsWith('freeze')) && record.call?.values[0] === String(units)
      : record.kind === 'freeze' && record.amount === units);
  const { address, isIt } = {
    pay: { address: other, isIt: isPaid },
    swap: { address: exchange, isIt: isPaid },
    stake: { address: own, isIt: isStaked },
  }[kind];
  return chains.history(ticker, address, { limit: Number.MAX_SAFE_INTEGER }).records.filter(isIt).length;
}
