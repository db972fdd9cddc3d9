/** How a back end of the sandbox is written: a module with its routes in a table, listed in backEnds.ts. */
import type { IncomingHttpHeaders } from 'node:http';

export interface SandboxRequest {
  method: string;
  /** Path below the back end's prefix, decoded, with a leading slash. */
  path: string;
  /** Values of the `:name` pieces of the route; a last piece `*name` takes the rest of the path. */
  params: Record<string, string>;
  query: URLSearchParams;
  headers: IncomingHttpHeaders;
  /** Parsed when the request carries JSON, else its text. */
  body: unknown;
  /** The sandbox's own address, for answers that hold links. */
  origin: string;
}

/** Answer of a route that needs more than status 200 and a JSON body. */
export class Reply {
  constructor(
    readonly status: number,
    readonly body: unknown = '',
    readonly headers: Record<string, string> = {},
  ) {}
}

/** What every back end shares: a clock that tests can set, and numbers that follow from the seed. */
export interface SandboxWorld {
  now(): number;
  /** Milliseconds from block to block, by tickers; three seconds where nothing is said. */
  blockTimes: Partial<Record<string, number>>;
  /** The same numbers for the same seed and name. */
  random(name: string): () => number;
}

export type Answer = (request: SandboxRequest) => unknown | Promise<unknown>;

/** Routes are keyed by method and path, such as "GET /api/v2/address/:address"; the first that fits answers. */
export interface BackEnd {
  /** First piece of the path under which it is served, such as "/node/btc". */
  prefix: string;
  routes: Record<string, Answer>;
}
