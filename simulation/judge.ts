/**
 * Compares the transactions on the simulated chains with what the users wanted to make, and with what the wallet has
 * reported to them.
 */
import type { Chains } from '../sandbox/chains/index.ts';
import { DECIMALS } from '../sandbox/chains/tokens.ts';
import { BASE_RESERVE } from '../sandbox/chains/xrpLedger.ts';
import { TransactionStatus } from '../src/wallet/accounts/transactionCodes.ts';
import type { Ticker } from '../wallet-sdk/coins.ts';
import { type Addresses, countMade, isSentBy, OPERATIONS, TICKERS, unitsOf } from './operations.ts';
import type { Time } from './time.ts';
import type { Operation, Result, Wallet } from './wallet.ts';

export interface Wish {
  operation: Operation;
  /**
   * Time at which the user tries again, in milliseconds. `Infinity` while the user waits for the result of the last
   * attempt.
   */
  next: number;
  /** Ids of the transactions that were made for this wish. After a retry, there can be several. */
  ids: string[];
  reported?: Result['kind'];
  isOver: boolean;
}

/** Log of everything that happened to the account of each coin. Each line begins with its time. */
export type EventLog = ReadonlyMap<Ticker, string[]>;
export const clockTime = (time: number) => `    ${new Date(time).toISOString().slice(11, 19)}`;

interface Life {
  seed: string;
  chains: Chains;
  wallet: Wallet;
  wishes: readonly Wish[];
  addressesOf: (ticker: Ticker) => Addresses;
  diary: EventLog;
  time: Time;
}

const kindOf = ({ kind, ticker, token, zelFee }: Operation) => [kind, ticker, token, zelFee].join();
const isCoinPayment = ({ kind, token }: Operation) => kind === 'pay' && !token;

/**
 * At the end of each simulation, the wallet makes one payment, swap or stake of each kind, while the network has no
 * faults. Otherwise a kind that never works would go unnoticed, because simulated users simply try again after a
 * failure. The amounts differ from all earlier ones, because a payment that equals an earlier one may have to wait.
 */
const LAST_OPERATIONS = [...new Map(OPERATIONS.map((operation) => [kindOf(operation), operation])).values()].map(
  (operation) => ({
    ...operation,
    amount: String(3 * Number(operation.amount)),
  }),
);

/**
 * Compares what the wallet has reported with the transactions on the simulated chains, and returns a description of
 * each difference. Before this is called, the simulated network must have worked without faults for a while.
 */
export async function judge({ seed, chains, wallet, wishes, addressesOf, diary, time }: Life): Promise<string[]> {
  const last = new Map<Operation, Result>();
  for (const isCoin of [true, false]) {
    const operations = LAST_OPERATIONS.filter((operation) => isCoinPayment(operation) === isCoin);
    for (const operation of operations)
      last.set(operation, await wallet.do(operation, addressesOf(operation.ticker).other));
    // Waits until these payments are mined. Some of them may replace an earlier payment that the network has lost. The
    // earlier payment counts as failed only when its replacement is mined, and until then the wallet may refuse the
    // account's next payment.
    await time.sleep(15 * 60_000);
  }

  const findings: string[] = [];
  for (const ticker of TICKERS) {
    const { own } = addressesOf(ticker);
    const report = (text: string) => {
      const { records } = chains.history(ticker, own, { limit: Number.MAX_SAFE_INTEGER });
      const booked = records
        .filter((record) => isSentBy(own, record))
        .map(({ time, hash, amount }) => `${clockTime(time)}     ${hash.slice(0, 10)} booked: ${amount}`);
      const story = [...(diary.get(ticker) ?? []), ...booked].sort();
      findings.push([`seed ${seed}, ${ticker}: ${text}`, ...story].join('\n'));
    };

    const wanted = wishes.filter(({ operation }) => operation.ticker === ticker);
    for (const operation of new Set(wanted.map((wish) => wish.operation))) {
      const times = wanted.filter((wish) => wish.operation === operation).length;
      const made = countMade(chains, operation, addressesOf(ticker));
      if (made > times)
        report(`${operation.kind} ${operation.amount}: requested ${times} times, but booked ${made} times`);
      const sent = wanted.filter(
        (wish) => wish.operation === operation && operation.kind === 'pay' && wish.reported === 'success',
      ).length;
      if (made < sent)
        report(`${operation.kind} ${operation.amount}: reported as sent ${sent} times, but booked ${made} times`);
    }
    for (const { operation, reported, ids } of wanted) {
      const isThere = ids.some((id) => chains.isMined(ticker, id) && !chains.record(ticker, id)?.failed);
      if (operation.kind === 'pay' && reported === 'success' && !isThere)
        report(`reported as sent, but not on the chain: ${ids}`);
    }

    for (const [operation, { kind, reason }] of last) {
      if (operation.ticker !== ticker) continue;
      const made = countMade(chains, operation, addressesOf(ticker));
      const name = `${operation.kind} ${operation.amount} ${operation.token ?? ''}`;
      if (kind !== 'success' || made !== 1) report(`last try to ${name}: ${kind} ${reason ?? ''}, made ${made} times`);
    }
    await wallet.find(ticker);
    const pending = wallet.list(ticker).filter(({ status }) => status === TransactionStatus.UNCONFIRMED);
    if (pending.length) report(`still unconfirmed: ${pending.map(({ hash }) => hash.slice(0, 10))}`);
    const shown = await wallet.balance(ticker);
    const held = chains.balance(ticker, own) - (ticker === 'XRP' ? BASE_RESERVE : 0n);
    if (unitsOf({ amount: shown, precision: DECIMALS[ticker] }) !== held)
      report(`shows a balance of ${shown}, but holds ${held} base units`);
  }
  return findings;
}
