/** What happens between the phone and the servers: moods that pass, and in them each request's own chance. */
import { createHash } from 'node:crypto';
import type { Fault, LoggedRequest } from '../sandbox/steering.ts';
import { Reply } from '../sandbox/types.ts';
import type { Ticker } from '../wallet-sdk/coins.ts';
import type { Chance } from './chance.ts';

/** Requests that may move money. */
const SUBMISSION = /sendtx|broadcast|#submit|runSwap/;
/** Indexers and histories may be behind; nodes know the present. */
const INDEXED =
  /api\/v2\/(address|utxo|tx)|wallet\/transactions|gettransaction|api\/v1\/(tx|account)|#(tx|account_info)/;

/** How nodes refuse what pays too little just now. */
const TOO_LOW: [route: RegExp, words: object][] = [
  [/(eth|bsc)\/.*sendtx/, { error: 'transaction underpriced' }],
  [/sendtx/, { error: '-26: min relay fee not met, 141 < 2820' }],
];

const SECOND = 1000;

/** One of them becomes of a request that moves money, when the connection is bad. */
const TROUBLES: ((chance: Chance) => Fault)[] = [
  () => 'hang',
  () => 'cut',
  () => 'twice',
  ...[403, 429, 503].flatMap((status) => [() => new Reply(status), () => ({ after: new Reply(status) })]),
  // Long after the wallet has given up on it; some servers keep a transaction to themselves at first.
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
    /** Tells one transaction from another. */
    digest: createHash('sha256').update(content).digest('hex').slice(0, 6),
  };
}

const inWords = (fault: Fault | undefined): string =>
  JSON.stringify(fault, (_, value) => (value instanceof Reply ? value.status : value)) ?? 'arrives';

/** `note` hears of every request that may move money, and of what becomes of it. */
export function createNetwork(chance: Chance, note: (ticker: Ticker, text: string) => void) {
  /** Shares of the requests that go wrong: those that may move money, and the others. */
  let trouble = 0;
  let deafness = 0;
  let behind = 0;
  let isPicky = false;

  function fateOf(name: string): Fault | undefined {
    if (!SUBMISSION.test(name)) {
      if (chance.happens(deafness)) return chance.of(...OTHER_TROUBLES);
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
    /** Answers the milliseconds until the next mood. */
    change() {
      trouble = chance.of(0, 0, 0, 0.1, 0.5, 0.8, 1);
      deafness = trouble * chance.of(0, 0.1, 0.4);
      behind = chance.of(0, 0, 30, 120, 240) * SECOND;
      isPicky = chance.happens(0.15);
      return chance.from(30, 600) * SECOND;
    },
    calm() {
      trouble = deafness = behind = 0;
      isPicky = false;
    },
    get mood() {
      return `trouble ${trouble}/${deafness.toFixed(2)}, ${behind / SECOND} s behind${isPicky ? ', picky' : ''}`;
    },
  };
}
