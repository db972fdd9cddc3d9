/**
 * Some hours of a wallet's life, which follow from a seed. People want things done on all chains at once, and go by what
 * the wallet tells: they try again when it failed, and some of them, after ten minutes, when nobody knows. Answers get
 * lost, indexers are behind, clocks are wrong and the app dies. In the end the ledgers judge.
 */

import { DECIMALS } from '../sandbox/chains/tokens.ts';
import { createSandbox } from '../sandbox/index.ts';
import { TransactionStatus, TransactionType } from '../src/wallet/accounts/transactionCodes.ts';
import type { Ticker } from '../wallet-sdk/coins.ts';
import { createChance } from './chance.ts';
import { type Addresses, DEEDS, TICKERS } from './deeds.ts';
import { clockTime, type Diary, judge, type Wish } from './judge.ts';
import { createNetwork } from './network.ts';
import { createPhone } from './phone.ts';
import type { Time } from './time.ts';
import type { Deed, Told, Wallet } from './wallet.ts';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const HOURS = 2;

/** Slow enough for transfers to be seen waiting. */
const BLOCK_TIMES = Object.fromEntries(
  TICKERS.filter((ticker) => !['TRX', 'XRP', 'BNB'].includes(ticker)).map((ticker) => [ticker, MINUTE]),
);
const CLOCK_ERRORS = [0, 0, 0, HOUR, -HOUR, 12 * MINUTE, 2000 * HOUR, -2000 * HOUR];

type Entry = ReturnType<Wallet['list']>[number];
/** On chains whose transfers have numbers; others are not sped up. */
const placeOf = (record?: Entry) => `${record?.family} ${(record?.eth ?? record?.bsc)?.nonce}`;

/** Answers what went wrong, each with all that happened to the account. `code` is the built wallet. */
export async function live(seed: string, code: string, time: Time): Promise<string[]> {
  const chance = createChance(seed);
  const sandbox = createSandbox({ startingCoins: false, seed, blockTimes: BLOCK_TIMES });
  const { chains } = sandbox;
  const phone = createPhone(code, time, sandbox, chance.random);
  const diary: Diary = new Map(TICKERS.map((ticker) => [ticker, []]));
  function note(ticker: Ticker, text: string) {
    const clock = phone.clockError ? `, clock ${phone.clockError / MINUTE} minutes` : '';
    diary.get(ticker)?.push(`${clockTime(time.now())} ${text.padEnd(50)} ${network.mood}${clock}`);
  }
  const network = createNetwork(chance, note);

  let wallet: Wallet = await phone.open();
  const addresses = await wallet.setUp();
  const addressesOf = (ticker: Ticker) => addresses.get(ticker) as Addresses;
  for (const { ticker, token, precision } of DEEDS) {
    const { own, other, exchange } = addressesOf(ticker);
    const units = 10n ** BigInt(precision);
    chains.fund(ticker, own, 20_000n * units, token);
    if (!token) for (const address of [other, exchange]) chains.fund(ticker, address, 20n * units);
  }
  await wallet.lookAtHome();
  await time.sleep(2 * MINUTE);
  sandbox.steer('/', network.happensTo);

  const end = time.now() + HOURS * HOUR;
  let isOpen = true;
  const whenItDies: (() => void)[] = [];

  /** Nothing when the app dies meanwhile. */
  const use = <Answer>(work: (wallet: Wallet) => Promise<Answer>) =>
    Promise.race([
      isOpen ? work(wallet) : undefined,
      new Promise<undefined>((resolve) => whenItDies.push(() => resolve(undefined))),
    ]);

  async function dieNowAndThen() {
    while (time.now() < end) {
      await time.sleep(chance.from(5, 60) * MINUTE);
      phone.die();
      isOpen = false;
      for (const tell of whenItDies.splice(0)) tell();
      phone.clockError = time.now() < end ? chance.of(...CLOCK_ERRORS) : 0;
      await time.sleep(chance.from(1, 300) * SECOND);
      wallet = await phone.open();
      isOpen = true;
    }
  }

  async function changeMoods() {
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

  /** The places that a second transfer was made for. */
  const spedUp = new Set<string>();

  /** Lets the wallet do something, and answers what it tells of it. */
  async function hear(
    { ticker, amount }: Deed,
    work: (wallet: Wallet) => Promise<Told>,
    isMeant = (record: Entry) => !spedUp.has(placeOf(record)),
  ): Promise<Told> {
    const known = new Map(wallet.list(ticker).map(({ hash, timestamp }) => [hash, timestamp]));
    const told = await use(work);
    if (told) return told;
    // It died: what it was doing, the history tells.
    while (!isOpen) await time.sleep(SECOND);
    const isLeft = (one: Entry) =>
      isMeant(one) &&
      // What is frozen is staked: it can vote later.
      one.type !== TransactionType.VOTE &&
      known.get(one.hash) !== one.timestamp &&
      one.amount === Number(amount) &&
      !wishes.some((other) => other.ids.includes(one.hash));
    // Of two equal ones that were under way, each is its own: the list begins with the newest.
    const left = wallet.list(ticker).findLast(isLeft);
    return left ? { kind: 'unconfirmed', id: left.hash } : { kind: 'failed', reason: 'died' };
  }

  async function act(wish: Wish) {
    const { deed, ids } = wish;
    const { ticker, amount, kind } = deed;
    const later = (least: number, most: number) => {
      wish.next = time.now() + chance.from(least, most) * SECOND;
    };
    const told = await hear(deed, (app) => app.do(deed, addressesOf(ticker).other));
    const { id, reason = '' } = told;
    note(ticker, `${kind} ${amount}: ${told.kind} ${id?.slice(0, 10) ?? reason.slice(0, 70)}`);
    wish.told = told.kind;
    wish.next = Number.POSITIVE_INFINITY;
    if (id) ids.push(id);
    if (told.kind === 'unconfirmed' && chance.happens(0.6)) later(610, 3000);
    if (told.kind === 'failed') later(...((/pending/.test(reason) ? [60, 300] : [10, 90]) as [number, number]));
  }

  async function speedUp({ deed, ids }: Wish, waiting: string) {
    const place = placeOf(wallet.list(deed.ticker).find(({ hash }) => hash === waiting));
    spedUp.add(place);
    const told = await hear(
      deed,
      (app) => app.speedUp(deed.ticker, waiting),
      (record) => placeOf(record) === place,
    );
    note(deed.ticker, `${deed.amount} sped up: ${told.kind} ${told.id?.slice(0, 10) ?? told.reason ?? ''}`);
    if (told.id) ids.push(told.id);
  }

  /** Takes in what the history says of it now. Answers which payment has waited long enough for its user. */
  async function look(wish: Wish) {
    const { deed, ids } = wish;
    const { ticker, kind, amount } = deed;
    const statuses: (number | undefined)[] = [];
    for (const id of ids) statuses.push(await wallet.find(ticker, id));
    const isMade = statuses.includes(TransactionStatus.SUCCEED);
    const waiting = ids[statuses.indexOf(TransactionStatus.UNCONFIRMED)];
    if (!isMade && waiting) {
      return kind === 'pay' && ['ETH', 'BSC'].includes(ticker) && chance.happens(0.5) ? waiting : '';
    }
    // Of a failed swap, the history says to write to the support.
    wish.isOver = isMade || kind === 'swap';
    wish.next = wish.isOver ? Number.POSITIVE_INFINITY : Math.min(wish.next, time.now() + chance.from(5, 120) * SECOND);
    if (isMade) return '';
    note(ticker, `${kind} ${amount}: shown as ${statuses.includes(undefined) ? 'gone' : 'failed'}`);
    wish.ids = [];
    return '';
  }

  const wishes: Wish[] = [];
  /** One of those who use an account. */
  async function liveWith(ticker: Ticker) {
    const deeds = DEEDS.filter((deed) => deed.ticker === ticker);
    const own: Wish[] = [];
    while (time.now() < end + HOUR) {
      await time.sleep(chance.from(5, 60) * SECOND);
      if (time.now() < end && chance.happens(0.05)) {
        const wish = { deed: chance.of(...deeds), next: time.now(), ids: [], isOver: false };
        own.push(wish);
        wishes.push(wish);
      }
      if (chance.happens(0.1)) {
        // A bigger coin than all before comes in: it will be taken first.
        const coins = 100_000n + BigInt(Math.floor((time.now() - end) / SECOND));
        chains.fund(ticker, addressesOf(ticker).own, coins * 10n ** BigInt(DECIMALS[ticker]));
      }
      for (const wish of own.filter(({ isOver }) => !isOver)) {
        const isDue = wish.next <= time.now();
        if (wish.ids.length && (isDue || chance.happens(0.1))) {
          // Whoever can't read the history waits.
          const waiting = await use(() => look(wish).catch(() => undefined));
          if (waiting === undefined) continue;
          if (waiting) await speedUp(wish, waiting);
        }
        if (isOpen && wish.next <= time.now()) await act(wish);
      }
    }
  }

  await Promise.all([changeMoods(), dieNowAndThen(), ...[...TICKERS, ...TICKERS].map(liveWith)]);

  // A swap that nobody hears of fails an hour later, by a clock that may have been wrong.
  await time.sleep(30 * MINUTE);
  return judge({ seed, chains, wallet, wishes, addressesOf, diary, time });
}
