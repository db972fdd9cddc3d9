/**
 * Web pages to try the wallet's browser with. Each site has its own host name, such as http://tidepool.localhost:8620,
 * so that permissions given to one site don't count for another. If the wallet runs in a web browser, the sandbox adds
 * the wallet's script to these pages. On phones, the app does that.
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
    bundle: true,
    minify: true,
    write: false,
    format: 'iife',
    platform: 'browser',
  });
  if (!outputFiles[0]) throw new Error(`${client}.ts wasn't built`);
  return outputFiles[0].text;
}

/**
 * The site that shows other web sites in a frame. Its page gets no wallet script, because it sends its messages to the
 * wallet itself.
 */
const FRAME = 'frame';

const WALLET_SCRIPT: Record<string, Answer> = {
  'GET /wallet.js': () => script(pageScript.readPageScript()),
};

export function createSites() {
  /** The sites' scripts by name. Each one is built when it is first requested. */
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
    /** Adds the wallet's script to the beginning of a page, so that it runs before the page's own scripts. */
    addWalletScript(name: string, { status, body, headers }: Reply): Reply {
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
