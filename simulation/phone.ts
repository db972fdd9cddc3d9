/**
 * A simulated phone with the wallet on it. The phone can end the app at any moment. The app then starts again with the
 * stored data.
 */
import { fileURLToPath } from 'node:url';
import { Script } from 'node:vm';
import { build } from 'esbuild';
import type { QuietSandbox } from '../sandbox/index.ts';
import type { Storage } from './device.ts';
import type { Time } from './time.ts';
import type { Wallet } from './wallet.ts';

const at = (file: string) => fileURLToPath(new URL(file, import.meta.url));

export async function buildWallet() {
  const { outputFiles } = await build({
    entryPoints: [at('wallet.ts')],
    bundle: true,
    write: false,
    format: 'cjs',
    platform: 'node',
    logLevel: 'error',
    // Builds the wallet as for a browser, except for the modules that the simulation replaces.
    resolveExtensions: ['.web.ts', '.web.tsx', '.ts', '.tsx', '.js', '.json'],
    alias: { 'react-native': 'react-native-web' },
    loader: { '.png': 'empty', '.svg': 'empty', '.ttf': 'empty', '.woff2': 'empty' },
    define: { __DEV__: 'false', 'process.env.NODE_ENV': '"production"', 'process.env.EXPO_OS': '"web"' },
    plugins: [
      {
        name: 'device',
        setup: ({ onResolve }) =>
          onResolve({ filter: /(platform|^\.)\/(secureStorage|stretchPin|keyValueStore|network)$/ }, () => ({
            path: at('device.ts'),
          })),
      },
    ],
  });
  return outputFiles[0]?.text ?? '';
}

/** Returns a `fetch` function that calls the sandbox directly, without a network. */
const connect =
  (sandbox: QuietSandbox): typeof fetch =>
  async (address, { method = 'GET', headers, body, signal } = {}) => {
    const { pathname, search, host } = new URL(String(address));
    const call = { method, url: pathname + search, body: String(body ?? '') };
    const aborted = new Promise<'cut'>((resolve) => signal?.addEventListener('abort', () => resolve('cut')));
    const answer = sandbox.answer({ ...call, headers: { ...Object.fromEntries(new Headers(headers)), host } });
    const reply = await Promise.race([answer.then((one) => (one === 'hang' ? aborted : one)), aborted]);
    if (reply === 'cut') throw new TypeError('The connection broke');
    const text = typeof reply.body === 'string' ? reply.body : JSON.stringify(reply.body);
    return new Response(text, { status: reply.status });
  };

export function createPhone(code: string, time: Time, sandbox: QuietSandbox, random: () => number) {
  const texts: Storage['texts'] = new Map();
  const files = new Map<string, readonly string[]>();
  const ask = connect(sandbox);
  const phone = {
    /** Milliseconds by which the phone's clock is wrong. */
    clockError: 0,
    /** Ends the app. Requests that were already sent still arrive, but their replies are ignored. */
    endApp: () => {},

    open(): Promise<Wallet> {
      let isAlive = true;
      phone.endApp = () => {
        isAlive = false;
      };
      const whileAlive =
        <Args extends unknown[]>(run: (...args: Args) => void) =>
        (...args: Args) => {
          if (isAlive) run(...args);
        };
      const untilDeath = <Answer>(answer: Promise<Answer>) =>
        new Promise<Answer>((resolve, reject) => void answer.then(whileAlive(resolve), whileAlive(reject)));
      const now = () => time.now() + phone.clockError;
      const storage: Storage = {
        texts,
        files: {
          read: async (path) => files.get(path) ?? [],
          append: whileAlive((path, text) => files.set(path, [...(files.get(path) ?? []), text])),
          replace: whileAlive((path, merged) => files.set(path, merged)),
          discard: async () => {},
          flush: async () => {},
        },
      };
      return start(code, {
        Date: class extends Date {
          constructor(...given: []) {
            super(...(given.length ? given : ([now()] as unknown as [])));
          }
          static override now = now;
        },
        setTimeout: (run: () => void, milliseconds?: number) => time.setTimeout(whileAlive(run), milliseconds),
        clearTimeout: time.clearTimeout,
        setInterval: (run: () => void, milliseconds?: number) => time.setInterval(whileAlive(run), milliseconds),
        clearInterval: time.clearInterval,
        fetch: (...request: Parameters<typeof fetch>) => untilDeath(ask(...request)),
        crypto: {
          getRandomValues(bytes: Uint8Array) {
            bytes.set(Array.from(bytes, () => Math.floor(random() * 256)));
            return bytes;
          },
          randomUUID: () => String(random()),
        },
        storage,
      });
    },
  };
  return phone;
}

/**
 * Starts the app by running the wallet's script from its beginning. The script uses the values in `surroundings` in
 * place of the global ones with the same names.
 */
function start(code: string, surroundings: Record<string, unknown>): Promise<Wallet> {
  const around = Object.create(globalThis, Object.getOwnPropertyDescriptors(surroundings));
  const names = [...Object.keys(surroundings), 'globalThis', 'module', 'exports'];
  const module = { exports: {} as { open(): Promise<Wallet> } };
  const run = new Script(`(function (${names}) {${code}\n})`).runInThisContext();
  run(...Object.values(surroundings), around, module, module.exports);
  return module.exports.open();
}
