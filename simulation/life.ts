/**
 * Simulates two hours of a wallet's life. Everything that happens depends only on a seed, so that each simulation can
 * be repeated. Users pay, swap and stake on all chains at once, and react to what the wallet tells them: they try again
 * after a failure, and some of them also after ten minutes without a result. Meanwhile replies get lost, indexers are
 * behind, clocks are wrong, and the phone ends the app. At the end, the transactions on the simulated chains show
 * whether the wallet has reported the truth.
 */

import { DECIMALS } from '../sandbox/chains/tokens.ts';
import { createSandbox } from '../sandbox/index.ts';
import { TransactionStatus, TransactionType } from '../src/wallet/accounts/transactionCodes.ts';
import type { Ticker } from '../wallet-sdk/coins.ts';
import { createChance } from './chance.ts';
import { clockTime, type EventLog, judge, type Wish } from './judge.ts';
import { createNetwork } from './network.ts';
import { type Addresses, OPERATIONS, TICKERS } from './operations.ts';
import { createPhone } from './phone.ts';
import type { Time } from './time.ts';
import type { Operation, Result, Wallet } from './wallet.ts';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const HOURS = 2;

/**
 * Milliseconds between two blocks, long enough for transfers to stay pending for a while. TRX, XRP and BNB keep their
 * usual short block times.
 */
const BLOCK_TIMES = Object.fromEntries(
  TICKERS.filter((ticker) => !['TRX', 'XRP', 'BNB'].includes(ticker)).map((ticker) => [ticker, MINUTE]),
);
const CLOCK_ERRORS = [0, 0, 0, HOUR, -HOUR, 12 * MINUTE, 2000 * HOUR, -2000 * HOUR];

type Entry = ReturnType<Wallet['list']>[number];
/**
 * Returns a text with the coin and nonce of a transaction. A sped-up transaction keeps its nonce, so an equal text
 * shows that two transactions are the same payment. The nonce is only known on ETH and BSC, the chains where the wallet
 * can speed transactions up.
 */
const nonceOf = (record?: Entry) => `${record?.family} ${(record?.eth ?? record?.bsc)?.nonce}`;

/**
 * Runs the simulation. Returns a description of each problem, with the log of the account concerned. `code` is the
 * wallet's bundled JavaScript.
 */
export async function simulateLife(seed: string, code: string, time: Time): Promise<string[]> {
  const chance = createChance(seed);
  const sandbox = createSandbox({ startingCoins: false, seed, blockTimes: BLOCK_TIMES });
  const { chains } = sandbox;
  const phone = createPhone(code, time, sandbox, chance.random);
  const diary: EventLog = new Map(TICKERS.map((ticker) => [ticker, []]));
  function note(ticker: Ticker, text: string) {
    const clock = phone.clockError ? `, clock ${phone.clockError / MINUTE} minutes` : '';
    diary.get(ticker)?.push(`${clockTime(time.now())} ${text.padEnd(50)} ${network.mood}${clock}`);
  }
  const network = createNetwork(chance, note);

  let wallet: Wallet = await phone.open();
  const addresses = await wallet.setUp();
  function addressesOf(ticker: Ticker): Addresses {
    const found = addresses.get(ticker);
    if (!found) throw new Error(`The wallet has no ${ticker} account`);
    return found;
  }
  for (const { ticker, token, precision } of OPERATIONS) {
    const { own, other, exchange } = addressesOf(ticker);
    const units = 10n ** BigInt(precision);
    chains.fund(ticker, own, 20_000n * units, token);
    if (!token) for (const address of [other, exchange]) chains.fund(ticker, address, 20n * units);
  }
  await wallet.refreshHome();
  await time.sleep(2 * MINUTE);
  sandbox.steer('/', network.happensTo);

  const end = time.now() + HOURS * HOUR;
  let isOpen = true;
  const onAppEnd: (() => void)[] = [];

  /**
   * Runs `work` with the app. Resolves with undefined if the app isn't running, or if the phone ends the app before
   * `work` is done.
   */
  const whileOpen = <Answer>(work: (wallet: Wallet) => Promise<Answer>) =>
    Promise.race([
      isOpen ? work(wallet) : undefined,
      new Promise<undefined>((resolve) => onAppEnd.push(() => resolve(undefined))),
    ]);

  async function endAppRepeatedly() {
    while (time.now() < end) {
      await time.sleep(chance.from(5, 60) * MINUTE);
      phone.endApp();
      isOpen = false;
      for (const resolve of onAppEnd.splice(0)) resolve();
      phone.clockError = time.now() < end ? chance.of(...CLOCK_ERRORS) : 0;
      await time.sleep(chance.from(1, 300) * SECOND);
      wallet = await phone.open();
      isOpen = true;
    }
  }

  async function changeNetwork() {
    while (time.now() < end) {
      await time.sleep(network.change());
      if (chance.happens(0.1)) {
        const ticker = chance.of(...TICKERS);
        note(ticker, 'the nodes forget what waits');
        chains.lose(ticker);
      }
    }
    network.calm();
  }

  /** Coin and nonce of each transfer that a user has sped up by sending it again with a higher fee. */
  const replacedNonces = new Set<string>();

  /**
   * Runs an operation of the wallet, such as a payment. Returns the result that the wallet reports. If the phone has
   * ended the app before that, returns the result that the user finds in the history.
   */
  async function request(
    { ticker, amount }: Operation,
    work: (wallet: Wallet) => Promise<Result>,
    isMeant = (record: Entry) => !replacedNonces.has(nonceOf(record)),
  ): Promise<Result> {
    const known = new Map(wallet.list(ticker).map(({ hash, timestamp }) => [hash, timestamp]));
    const result = await whileOpen(work);
    if (result) return result;
    // The phone has ended the app meanwhile. After the restart, the user looks in the history for the result.
    while (!isOpen) await time.sleep(SECOND);
    const isLeft = (one: Entry) =>
      isMeant(one) &&
      // Ignores votes: a stake counts as made when the TRX is frozen, because frozen TRX can also vote later.
      one.type !== TransactionType.VOTE &&
      known.get(one.hash) !== one.timestamp &&
      one.amount === Number(amount) &&
      !wishes.some((other) => other.ids.includes(one.hash));
    // Two users may have made equal transactions at the same time, and each user must get a different transaction. The
    // list begins with the newest, so `findLast` returns the oldest transaction that no user has got yet.
    const left = wallet.list(ticker).findLast(isLeft);
    return left ? { kind: 'unconfirmed', id: left.hash } : { kind: 'failed', reason: 'died' };
  }

  async function act(wish: Wish) {
    const { operation, ids } = wish;
    const { ticker, amount, kind } = operation;
    const retryIn = (min: number, max: number) => {
      wish.next = time.now() + chance.from(min, max) * SECOND;
    };
    const result = await request(operation, (app) => app.do(operation, addressesOf(ticker).other));
    const { id, reason = '' } = result;
    note(ticker, `${kind} ${amount}: ${result.kind} ${id?.slice(0, 10) ?? reason.slice(0, 70)}`);
    wish.reported = result.kind;
    wish.next = Number.POSITIVE_INFINITY;
    if (id) ids.push(id);
    if (result.kind === 'unconfirmed' && chance.happens(0.6)) retryIn(610, 3000);
    if (result.kind === 'failed' && /pending/.test(reason)) retryIn(60, 300);
    else if (result.kind === 'failed') retryIn(10, 90);
  }

  async function speedUp(wish: Wish, waiting: string) {
    const { operation, ids } = wish;
    const nonce = nonceOf(wallet.list(operation.ticker).find(({ hash }) => hash === waiting));
    replacedNonces.add(nonce);
    const result = await request(
      operation,
      (app) => app.speedUp(operation.ticker, waiting),
      (record) => nonceOf(record) === nonce,
    );
    note(
      operation.ticker,
      `${operation.amount} sped up: ${result.kind} ${result.id?.slice(0, 10) ?? result.reason ?? ''}`,
    );
    if (result.id) ids.push(result.id);
    // The wallet has said that the payment was sent, so the user doesn't make it again.
    if (result.kind === 'success') wish.next = Number.POSITIVE_INFINITY;
  }

  /**
   * Updates the wish with what the history shows now. Returns the id of a pending payment if the user wants to speed it
   * up, otherwise an empty string.
   */
  async function updateWish(wish: Wish) {
    const { operation, ids } = wish;
    const { ticker, kind, amount } = operation;
    const statuses: (number | undefined)[] = [];
    for (const id of ids) statuses.push(await wallet.find(ticker, id));
    const isMade = statuses.includes(TransactionStatus.SUCCEED);
    const waiting = ids[statuses.indexOf(TransactionStatus.UNCONFIRMED)];
    if (!isMade && waiting) {
      return kind === 'pay' && ['ETH', 'BSC'].includes(ticker) && chance.happens(0.5) ? waiting : '';
    }
    // If a swap has failed, the history advises the user to contact support. So the user doesn't try again.
    wish.isOver = isMade || kind === 'swap';
    wish.next = wish.isOver ? Number.POSITIVE_INFINITY : Math.min(wish.next, time.now() + chance.from(5, 120) * SECOND);
    if (isMade) return '';
    note(ticker, `${kind} ${amount}: shown as ${statuses.includes(undefined) ? 'gone' : 'failed'}`);
    wish.ids = [];
    return '';
  }

  const wishes: Wish[] = [];
  /** Simulates one user of the coin's account. Each account has two users. */
  async function simulateUser(ticker: Ticker) {
    const operations = OPERATIONS.filter((operation) => operation.ticker === ticker);
    const own: Wish[] = [];
    while (time.now() < end + HOUR) {
      await time.sleep(chance.from(5, 60) * SECOND);
      if (time.now() < end && chance.happens(0.05)) {
        const wish = { operation: chance.of(...operations), next: time.now(), ids: [], isOver: false };
        own.push(wish);
        wishes.push(wish);
      }
      if (chance.happens(0.1)) {
        // Pays the account a larger amount than ever before. On chains like Bitcoin, the wallet usually spends the
        // largest output first, so a retried payment would now use this new output. The wallet must reuse the outputs
        // of the first attempt instead. Otherwise both payments could be mined.
        const coins = 100_000n + BigInt(Math.floor((time.now() - end) / SECOND));
        chains.fund(ticker, addressesOf(ticker).own, coins * 10n ** BigInt(DECIMALS[ticker]));
      }
      for (const wish of own.filter(({ isOver }) => !isOver)) {
        const isDue = wish.next <= time.now();
        if (wish.ids.length && (isDue || chance.happens(0.1))) {
          // If the history can't be read, the user waits.
          const waiting = await whileOpen(() => updateWish(wish).catch(() => undefined));
          if (waiting === undefined) continue;
          if (waiting) await speedUp(wish, waiting);
        }
        if (isOpen && wish.next <= time.now()) await act(wish);
      }
    }
  }

  await Promise.all([changeNetwork(), endAppRepeatedly(), ...[...TICKERS, ...TICKERS].map(simulateUser)]);

  // Gives swaps without a reply time to fail, which takes an hour. For most of them, the hour is over already. But if
  // the phone's clock was ahead when a swap was started, the wallet only counts the hour from the moment when the clock
  // is right again, and that may have been just now. Half an hour is enough here, because `judge` waits another half
  // hour before it looks for pending transactions.
  await time.sleep(30 * MINUTE);
  return judge({ seed, chains, wallet, wishes, addressesOf, diary, time });
}
