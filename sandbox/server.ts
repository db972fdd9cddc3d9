/** The HTTP server of the sandbox: reads a request, finds the route that handles it, and writes the reply. */
import { createServer, type IncomingHttpHeaders, type ServerResponse } from 'node:http';
import { text } from 'node:stream/consumers';
import type { createRouter } from './routes.ts';
import type { Sites } from './sites/index.ts';
import { siteOf } from './sites/names.ts';
import type { createSteering } from './steering.ts';
import { Reply } from './types.ts';

interface Parts {
  /**
   * Finds the route for a request. If `ago` isn't 0, the route replies as the chains were that many milliseconds ago.
   */
  findRoute: (method: string, path: string, ago: number) => ReturnType<ReturnType<typeof createRouter>>;
  /**
   * Returns a file of the built wallet. Called only for requests to the sandbox's own host name, not for requests to
   * its test sites.
   */
  findFile: (path: string, host: string, encodings?: string) => Reply | undefined;
  sites: Sites;
  meet: ReturnType<typeof createSteering>['meet'];
}

/** Lets pages of other origins send requests: the development server, and web pages in the wallet's browser. */
const CORS = {
  'access-control-allow-origin': '*',
  'access-control-allow-methods': '*',
  'access-control-allow-headers': '*',
  'access-control-max-age': '600',
};

export interface Call {
  method: string;
  /** The path with its query. */
  url: string;
  headers: IncomingHttpHeaders;
  body: string;
}

export async function answer(
  { method, url, headers, body: sent }: Call,
  parts: Parts,
): Promise<Reply | 'hang' | 'cut'> {
  const { findRoute, findFile, sites, meet } = parts;
  const host = headers.host as string;
  const origin = `http://${host}`;
  const site = siteOf(host);
  const { pathname, searchParams: query } = new URL(url, origin);
  if (method === 'OPTIONS') return new Reply(204);

  let body: unknown = sent;
  try {
    if (sent && /\bjson\b/.test(headers['content-type'] ?? '')) body = JSON.parse(sent);
  } catch {
    return new Reply(400, { error: 'The body is not JSON' });
  }
  return meet({ method, path: pathname, query, body }, async (ago) => {
    const route = (site && sites.findRoute(site, method, pathname)) || findRoute(method, pathname, ago);
    const file = method === 'GET' && !site && findFile(pathname, host, String(headers['accept-encoding']));
    if (!route) return file || new Reply(404, { error: `No ${method} ${pathname}` });
    const { path, params } = route;
    const result = await route.answer({ method, path, params, query, headers, body, origin });
    const reply =
      result instanceof Reply
        ? result
        : new Reply(200, JSON.stringify(result ?? null), { 'content-type': 'application/json' });
    return site ? sites.addWalletScript(site, reply) : keepFromFrames(reply);
  });
}

/**
 * Forbids browsers to show the reply in a frame. The wallet's browser shows web pages in frames, and a page from the
 * wallet's own origin could read the wallet's storage there.
 */
const keepFromFrames = ({ status, body, headers }: Reply) =>
  new Reply(status, body, { ...headers, 'x-frame-options': 'DENY' });

function send(response: ServerResponse, { status, body, headers }: Reply) {
  const isPlain = typeof body === 'string' || body instanceof Uint8Array;
  response.writeHead(status, {
    ...CORS,
    'content-type': isPlain ? 'text/plain; charset=utf-8' : 'application/json',
    ...headers,
  });
  response.end(isPlain ? body : JSON.stringify(body));
}

// The server never closes idle connections. Otherwise it could close a connection just when the client sends the next
// request on it, and that request would fail.
const OPTIONS = { keepAliveTimeout: 0 };

export const createSandboxServer = (answer: (call: Call) => Promise<Reply | 'hang' | 'cut'>) =>
  createServer(OPTIONS, async (request, response) => {
    try {
      const { method = '', url = '', headers } = request;
      const reply = await answer({ method, url, headers, body: await text(request) });
      if (reply === 'cut') response.destroy();
      else if (reply !== 'hang') send(response, reply);
    } catch (error) {
      console.error(`${request.method} ${request.url}:`, error);
      send(response, new Reply(500, { error: String(error) }));
    }
  });
