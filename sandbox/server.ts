/** The HTTP side of the sandbox: reads a request, finds who answers it, writes the answer. */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { text } from 'node:stream/consumers';
import type { createRouter } from './routes.ts';
import type { createSteering } from './steering.ts';
import { Reply } from './types.ts';

interface Parts {
  findRoute: ReturnType<typeof createRouter>;
  findFile: (path: string) => Reply | undefined;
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

async function answer(request: IncomingMessage, { findRoute, findFile, meet }: Parts): Promise<Reply | 'hang' | 'cut'> {
  const method = request.method as string;
  const origin = `http://${request.headers.host}`;
  const { pathname, searchParams: query } = new URL(request.url as string, origin);
  if (method === 'OPTIONS') return new Reply(204);

  const route = findRoute(method, pathname);
  const sent = await text(request);
  let body: unknown = sent;
  try {
    if (sent && isJson(request)) body = JSON.parse(sent);
  } catch {
    return new Reply(400, { error: 'The body is not JSON' });
  }
  return meet({ method, path: pathname, query, body }, async () => {
    if (!route)
      return (method === 'GET' && findFile(pathname)) || new Reply(404, { error: `No ${method} ${pathname}` });
    const { path, params } = route;
    const result = await route.answer({ method, path, params, query, headers: request.headers, body, origin });
    return result instanceof Reply
      ? result
      : new Reply(200, JSON.stringify(result ?? null), { 'content-type': 'application/json' });
  });
}

function send(response: ServerResponse, { status, body, headers }: Reply) {
  const isPlain = typeof body === 'string' || body instanceof Uint8Array;
  response.writeHead(status, {
    ...CORS,
    'content-type': isPlain ? 'text/plain; charset=utf-8' : 'application/json',
    ...headers,
  });
  response.end(isPlain ? body : JSON.stringify(body));
}

export const createSandboxServer = (parts: Parts) =>
  createServer(async (request, response) => {
    try {
      const reply = await answer(request, parts);
      if (reply === 'cut') response.destroy();
      else if (reply !== 'hang') send(response, reply);
    } catch (error) {
      console.error(`${request.method} ${request.url}:`, error);
      send(response, new Reply(500, { error: String(error) }));
    }
  });
