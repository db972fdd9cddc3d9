/**
 * Simulates the network between the phone and the servers. Good and bad periods alternate, and within a bad period
 * chance decides what happens to each request.
 */
import { createHash } from 'node:crypto';
import type { Fault, LoggedRequest } from '../sandbox/steering.ts';
import { Reply } from '../sandbox/types.ts';
import type { Ticker } from '../wallet-sdk/coins.ts';
import type { Chance } from './chance.ts';

/** Matches requests that may move money. */
const SUBMISSION = /sendtx|broadcast|#submit|runSwap/;
/**
 * Matches requests to indexers and histories, whose replies may be outdated. Replies of nodes are always up to date.
 */
const INDEXED =
  /api\/v2\/(address|utxo|tx)|wallet\/transactions|gettransaction|api\/v1\/(tx|account)|#(tx|account_info)/;

/** For some routes, the error with which a node refuses a transaction whose fee is too low at the moment. */
const TOO_LOW: [route: RegExp, words: object][] = [
  [/(eth|bsc)\/.*sendtx/, { error: 'transaction underpriced' }],
  [/sendtx/, { error: '-26: min relay fee not met, 141 < 2820' }],
];

const SECOND = 1000;

/**
 * Faults for requests that may move money. While the connection is bad, chance picks one of them for each request that
 * goes wrong.
 */
const TROUBLES: ((chance: Chance) => Fault)[] = [
  () => 'hang',
  () => 'cut',
  () => 'twice',
  ...[403, 429, 503].flatMap((status) => [() => new Reply(status), () => ({ after: new Reply(status) })]),
  // The request arrives long after the wallet has stopped waiting for the reply. The longest delays stand for servers
  // that broadcast a transaction much later than they received it.
  (chance) => ({ wait: chance.of(chance.from(5, 90), chance.from(600, 1500)) * SECOND, fault: 'cut' }),
];
const OTHER_TROUBLES: Fault[] = ['hang', 'cut', new Reply(429), new Reply(503)];

function describe({ method, path, body }: LoggedRequest) {
  const content = JSON.stringify(body);
  const called = /"method":"(\w+)"/.exec(content)?.[1] ?? /runSwap/.exec(content)?.[0] ?? '';
  const [, , node = ''] = path.split('/');
  const base = /"baseFamily":"(\w+)"/.exec(content)?.[1];
  return {
    name: `${method} ${path}#${called}`,
    ticker: (base ?? (node === 'tron' ? 'TRX' : node.toUpperCase())) as Ticker,
    /** Short hash of the request, by which the same transaction can be recognised in the log. */
    digest: createHash('sha256').update(content).digest('hex').slice(0, 6),
  };
}

const inWords = (fault: Fault | undefined): string =>
  JSON.stringify(fault, (_, value) => (value instanceof Reply ? value.status : value)) ?? 'arrives';

/**
 * Creates the simulated network. For each request that may move money, calls `note` with a description of what happens
 * to the request.
 */
export function createNetwork(chance: Chance, note: (ticker: Ticker, text: string) => void) {
  /**
   * The shares of requests that go wrong, from 0 to 1. `trouble` is for requests that may move money, and `readTrouble`
   * for all others.
   */
  let trouble = 0;
  let readTrouble = 0;
  let behind = 0;
  let isPicky = false;

  function fateOf(name: string): Fault | undefined {
    if (!SUBMISSION.test(name)) {
      if (chance.happens(readTrouble)) return chance.of(...OTHER_TROUBLES);
      return behind && INDEXED.test(name) ? { behind } : undefined;
    }
    const words = isPicky && TOO_LOW.find(([route]) => route.test(name))?.[1];
    if (words) return new Reply(400, words);
    return chance.happens(trouble) ? chance.of(...TROUBLES)(chance) : undefined;
  }

  return {
    happensTo(request: LoggedRequest): Fault {
      const { name, ticker, digest } = describe(request);
      const fault = { wait: chance.from(20, trouble ? 4000 : 400), fault: fateOf(name) };
      if (SUBMISSION.test(name)) note(ticker, `    ${digest} handed over, ${fault.wait} ms: ${inWords(fault.fault)}`);
      return fault;
    },
    /** Begins the next good or bad period. Returns its length in milliseconds. */
    change() {
      trouble = chance.of(0, 0, 0, 0.1, 0.5, 0.8, 1);
      readTrouble = trouble * chance.of(0, 0.1, 0.4);
      behind = chance.of(0, 0, 30, 120, 240) * SECOND;
      isPicky = chance.happens(0.15);
      return chance.from(30, 600) * SECOND;
    },
    calm() {
      trouble = readTrouble = behind = 0;
      isPicky = false;
    },
    get mood() {
      return `trouble ${trouble}/${readTrouble.toFixed(2)}, ${behind / SECOND} s behind${isPicky ? ', picky' : ''}`;
    },
  };
}
