/** The HTTP side of the sandbox: reads a request, finds who answers it, writes the answer. */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { text } from 'node:stream/consumers';
import type { createRouter } from './routes.ts';
import type { Sites } from './sites/index.ts';
import { siteOf } from './sites/names.ts';
import type { createSteering } from './steering.ts';
import { Reply } from './types.ts';

interface Parts {
  findRoute: ReturnType<typeof createRouter>;
  /** Of the wallet, which stands under the sandbox's own name alone. */
  findFile: (path: string, host: string, encodings?: string) => Reply | undefined;
  sites: Sites;
  meet: ReturnType<typeof createSteering>['meet'];
}

/** Pages from other origins may ask too: the development server, and web pages in the wallet's browser. */
const CORS = {
  'access-control-allow-origin': '*',
  'access-control-allow-methods': '*',
  'access-control-allow-headers': '*',
  'access-control-max-age': '600',
};

const isJson = (request: IncomingMessage) => /\bjson\b/.test(request.headers['content-type'] ?? '');

async function answer(request: IncomingMessage, parts: Parts): Promise<Reply | 'hang' | 'cut'> {
  const { findRoute, findFile, sites, meet } = parts;
  const method = request.method as string;
  const host = request.headers.host as string;
  const origin = `http://${host}`;
  const site = siteOf(host);
  const { pathname, searchParams: query } = new URL(request.url as string, origin);
  if (method === 'OPTIONS') return new Reply(204);

  const route = (site && sites.findRoute(site, method, pathname)) || findRoute(method, pathname);
  const sent = await text(request);
  let body: unknown = sent;
  try {
    if (sent && isJson(request)) body = JSON.parse(sent);
  } catch {
    return new Reply(400, { error: 'The body is not JSON' });
  }
  return meet({ method, path: pathname, query, body }, async () => {
    const file = method === 'GET' && !site && findFile(pathname, host, String(request.headers['accept-encoding']));
    if (!route) return file || new Reply(404, { error: `No ${method} ${pathname}` });
    const { path, params } = route;
    const result = await route.answer({ method, path, params, query, headers: request.headers, body, origin });
    const reply =
      result instanceof Reply
        ? result
        : new Reply(200, JSON.stringify(result ?? null), { 'content-type': 'application/json' });
    return site ? sites.dress(site, reply) : keepFromFrames(reply);
  });
}

/** A page in the wallet's browser would reach the wallet's storage if it came from the wallet's own address. */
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

// Who calls again closes a connection in time. Closed from here, it may be just in use again.
const OPTIONS = { keepAliveTimeout: 0 };

export const createSandboxServer = (parts: Parts) =>
  createServer(OPTIONS, async (request, response) => {
    try {
      const reply = await answer(request, parts);
      if (reply === 'cut') response.destroy();
      else if (reply !== 'hang') send(response, reply);
    } catch (error) {
      console.error(`${request.method} ${request.url}:`, error);
      send(response, new Reply(500, { error: String(error) }));
    }
  });
