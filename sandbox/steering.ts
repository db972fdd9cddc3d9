/** Lets a test see what was asked of the sandbox, and make parts of it fail. */
import type { Reply } from './types.ts';

export interface LoggedRequest {
  method: string;
  path: string;
  query: URLSearchParams;
  body: unknown;
}

/**
 * What a steered route does instead of its work: always this answer, or none at all. With "cut" it does its work, and
 * then breaks the connection.
 */
export type Fault = Reply | 'hang' | 'cut';

export interface Steering {
  /** `route` is the beginning of a path, such as "/wallet"; with a method, "POST /wallet", it means only that one. */
  steer(route: string, fault: Fault): void;
  /** Lets a route work again; without a name, every one. */
  release(route?: string): void;
  /** What came in under a route, oldest first; only the latest thousand are kept. */
  requests(route?: string): LoggedRequest[];
}

const KEPT_REQUESTS = 1000;

const isUnder = (route: string, { method, path }: LoggedRequest) =>
  (route.startsWith('/') ? path : `${method} ${path}`).startsWith(route);

export function createSteering() {
  const faults = new Map<string, Fault>();
  const log: LoggedRequest[] = [];

  const steering: Steering = {
    steer: (route, fault) => void faults.set(route, fault),
    release: (route) => void (route === undefined ? faults.clear() : faults.delete(route)),
    requests: (route = '/') => log.filter((request) => isUnder(route, request)),
  };

  /** Notes a request and answers the fault that is set for it. */
  const meet = (request: LoggedRequest) => {
    log.push(request);
    if (log.length > KEPT_REQUESTS) log.shift();
    return [...faults].find(([route]) => isUnder(route, request))?.[1];
  };

  return { steering, meet };
}
