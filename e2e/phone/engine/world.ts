/**
 * A JavaScript world that knows what the phones' engine knows, and nothing that only Node has.
 *
 * names.txt holds the built-in names of one version of that engine, Hermes, as it lists them itself. When React Native
 * brings another one: build it from its sources, write its version on the first line, and below that what
 * `hermes printNames.js | LC_ALL=C sort` answers.
 */
import { readFileSync } from 'node:fs';
import { type Context, createContext, runInContext } from 'node:vm';

const read = (name: string) => readFileSync(new URL(name, import.meta.url), 'utf8');
const [title = '', ...names] = read('names.txt').trimEnd().split('\n');
const known = new Set(names);

/** The one that names.txt was made with. */
export const engineVersion = title.replace('# ', '');

/** The phone's system brings the parts of Intl. Without the last name, Node doesn't tell where an error comes from. */
const ELSEWHERE =
  /^(Intl|Intl\.(Collator|DateTimeFormat|NumberFormat)(\..*)?|Intl\.getCanonicalLocales|Error\.stackTraceLimit)$/;

/** `given` is what the phone's native side adds. */
export function createWorld(given: object): Context {
  const world = createContext({ print: (name: string) => known.has(name) || ELSEWHERE.test(name) });
  runInContext(read('printNames.js'), world);
  delete world.print;
  return Object.assign(world, given, { global: runInContext('globalThis', world) });
}
