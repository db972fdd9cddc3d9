/**
 * Creates a JavaScript context that has only the built-in names of Hermes, the phones' engine, and none of those that
 * only Node has.
 *
 * names.txt lists the built-in names of one version of Hermes. When React Native changes to another version, build
 * Hermes from its sources, write its version on the first line of names.txt, and below that the output of `hermes
 * printNames.js | LC_ALL=C sort`.
 */
import { readFileSync } from 'node:fs';
import { type Context, createContext, runInContext } from 'node:vm';

const read = (name: string) => readFileSync(new URL(name, import.meta.url), 'utf8');
const [title = '', ...names] = read('names.txt').trimEnd().split('\n');
const known = new Set(names);

/** The version of Hermes that names.txt was made with. */
export const engineVersion = title.replace('# ', '');

/**
 * Names that exist in the app although names.txt doesn't list them. The phone's system adds the parts of `Intl`. Node
 * needs `Error.stackTraceLimit` to report where an error comes from.
 */
const ELSEWHERE =
  /^(Intl|Intl\.(Collator|DateTimeFormat|NumberFormat)(\..*)?|Intl\.getCanonicalLocales|Error\.stackTraceLimit)$/;

/** Creates the context. `given` contains the global names that the phone's native side adds. */
export function createWorld(given: object): Context {
  const world = createContext({ print: (name: string) => known.has(name) || ELSEWHERE.test(name) });
  runInContext(read('printNames.js'), world);
  delete world.print;
  return Object.assign(world, given, { global: runInContext('globalThis', world) });
}
