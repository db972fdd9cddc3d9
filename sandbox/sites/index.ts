/**
 * Web pages for the wallet's browser, each site under a name of its own, such as http://tidepool.localhost:8620: what one
 * page may do, another may not. The sandbox puts the wallet's script into all that it serves under names; on phones the
 * app does that.
 */
import { fileURLToPath } from 'node:url';
import { build } from 'esbuild';
import pageScript from '../../scripts/pageScript.cjs';
import { createRouter } from '../routes.ts';
import { type Answer, Reply } from '../types.ts';
import { PAGES } from './pages.ts';

const once = <Key, Value>(make: (key: Key) => Value) => {
  const made = new Map<Key, Value>();
  return (key: Key) => {
    if (!made.has(key)) made.set(key, make(key));
    return made.get(key) as Value;
  };
};

const script = (text: string) => new Reply(200, text, { 'content-type': 'text/javascript; charset=utf-8' });

const buildClient = once(async (name: string) => {
  const { outputFiles } = await build({
    entryPoints: [fileURLToPath(new URL(`clients/${name}.ts`, import.meta.url))],
    bundle: true,
    minify: true,
    write: false,
    format: 'iife',
    platform: 'browser',
  });
  return outputFiles[0]?.text as string;
});
const buildWalletScript = once((_: 'page') => pageScript.buildPageScript());

/** Shows sites that aren't the sandbox's own; the wallet's script has no business there. */
const FRAME = 'frame';

const WALLET_SCRIPT: Record<string, Answer> = {
  'GET /wallet.js': async () => script(await buildWalletScript('page')),
};

export function createSites() {
  const routers = new Map(
    Object.entries(PAGES).map(([name, { client, routes }]) => {
      const own: Record<string, Answer> = client
        ? { 'GET /app.js': async () => script(await buildClient(client)) }
        : {};
      return [name, createRouter([{ prefix: '', routes: { ...own, ...routes, ...WALLET_SCRIPT } }])];
    }),
  );
  const others = createRouter([{ prefix: '', routes: WALLET_SCRIPT }]);

  return {
    findRoute: (name: string, method: string, path: string) => (routers.get(name) ?? others)(method, path),
    /** Puts the wallet's script before everything else in a page. */
    dress(name: string, { status, body, headers }: Reply): Reply {
      const isPage = name !== FRAME && headers['content-type']?.startsWith('text/html');
      const tag = '<script src="/wallet.js"></script>';
      return new Reply(
        status,
        isPage && typeof body === 'string' ? body.replace(/^<!doctype html>/i, `$&${tag}`) : body,
        headers,
      );
    },
  };
}

export type Sites = ReturnType<typeof createSites>;
