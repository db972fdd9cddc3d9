/**
 * Web pages for the wallet's browser, each site under a name of its own, such as http://tidepool.localhost:8620: what one
 * page may do, another may not. The sandbox puts the wallet's script into all that it serves under names; on phones the
 * app does that.
 */
import { fileURLToPath } from 'node:url';
import { build as esbuild } from 'esbuild';
import pageScript from '../../scripts/pageScript.cjs';
import { createRouter } from '../routes.ts';
import { type Answer, Reply } from '../types.ts';
import { PAGES } from './pages.ts';

const script = (text: string) => new Reply(200, text, { 'content-type': 'text/javascript; charset=utf-8' });

async function build(client: string) {
  const { outputFiles } = await esbuild({
    entryPoints: [fileURLToPath(new URL(`clients/${client}.ts`, import.meta.url))],
    ...{ bundle: true, minify: true, write: false, format: 'iife', platform: 'browser' },
  });
  return outputFiles[0]?.text as string;
}

/** Shows sites that aren't the sandbox's own; the wallet's script has no business there. */
const FRAME = 'frame';

const WALLET_SCRIPT: Record<string, Answer> = {
  'GET /wallet.js': () => script(pageScript.readPageScript()),
};

export function createSites() {
  /** Built when they are first asked for. */
  const clients = new Map<string, Promise<string>>();
  async function sendClient(name: string, firstLine = '') {
    const built = clients.get(name) ?? build(name);
    clients.set(name, built);
    return script(`${firstLine}\n${await built}`);
  }
  const routers = new Map(
    Object.entries(PAGES).map(([name, { client, firstLine, routes }]) => {
      const own: Record<string, Answer> = client ? { 'GET /app.js': () => sendClient(client, firstLine) } : {};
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
