/** Types for the sandbox's back ends. A back end is a module with a table of routes, and is listed in backEnds.ts. */
import type { IncomingHttpHeaders } from 'node:http';

export interface SandboxRequest {
  method: string;
  /** Path below the back end's prefix, decoded, with a leading slash. */
  path: string;
  /** Values of the `:name` parts of the route. A last part `*name` matches the rest of the path. */
  params: Record<string, string>;
  query: URLSearchParams;
  headers: IncomingHttpHeaders;
  /** Parsed if the request contains JSON, otherwise plain text. */
  body: unknown;
  /** The origin of the sandbox's URL, for replies that contain links. */
  origin: string;
}

/** The reply of a route that needs another status than 200, or another body than JSON. */
export class Reply {
  constructor(
    readonly status: number,
    readonly body: unknown = '',
    readonly headers: Record<string, string> = {},
  ) {}
}

/** Shared by all back ends: a clock that tests can set, and random numbers that depend only on the seed. */
export interface SandboxWorld {
  now(): number;
  /** Time between two blocks in milliseconds, by ticker. Chains that aren't listed use three seconds. */
  blockTimes: Partial<Record<string, number>>;
  /** Returns a generator of random numbers: always the same numbers for the same seed and name. */
  random(name: string): () => number;
}

export type Answer = (request: SandboxRequest) => unknown | Promise<unknown>;

/**
 * Routes by method and path, such as "GET /api/v2/address/:address". The first route that matches handles the request.
 */
export interface BackEnd {
  /** Beginning of all paths of this back end, such as "/node/btc". */
  prefix: string;
  routes: Record<string, Answer>;
}
