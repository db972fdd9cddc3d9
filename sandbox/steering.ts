/** Lets tests see which requests the sandbox received, and make some of its routes fail. */
import { Reply } from './types.ts';

export interface LoggedRequest {
  method: string;
  path: string;
  query: URLSearchParams;
  body: unknown;
}

/**
 * How a steered route misbehaves:
 * - a `Reply`: does nothing but return this reply.
 * - "hang": never replies.
 * - "cut": does its work, then breaks the connection without a reply.
 * - "twice": does its work twice, as if the request had arrived twice, and returns the second reply.
 * - "stale": returns the first reply again whenever the same request is repeated.
 * - `after`: does its work, but returns this reply.
 * - `wait`: handles the request so many milliseconds late, even if the client has given up by then, and with `fault` if
 *   there is one.
 * - `behind`: replies as the chains were so many milliseconds ago. Only for requests that read: a transaction sent to
 *   such a route would never reach the real chains.
 */
export type Fault =
  Reply | 'hang' | 'cut' | 'twice' | 'stale' | { after: Reply } | { wait: number; fault?: Fault } | { behind: number };

export interface Steering {
  /**
   * Makes a route fail. `route` is the beginning of a path, such as "/wallet", or a method and the beginning of a path,
   * such as "POST /wallet". JSON-RPC nodes have one path for all calls, so "/node/xrp#submit" selects a single kind of
   * call. The route works again after `times` requests. If `fault` is a function, it decides for each request.
   */
  steer(route: string, fault: Fault | ((request: LoggedRequest) => Fault | undefined), times?: number): void;
  /** Lets a route work again, or all routes if no route is given. */
  release(route?: string): void;
  /** Returns the requests to a route, oldest first. The sandbox keeps only its latest thousand requests. */
  requests(route?: string): LoggedRequest[];
}

const KEPT_REQUESTS = 1000;

const isUnder = (route: string, { method, path, body }: LoggedRequest) => {
  const called = (body as { method?: string } | null)?.method;
  return `${route.startsWith('/') ? '' : `${method} `}${path}${called ? `#${called}` : ''}`.startsWith(route);
};

export function createSteering() {
  const faults = new Map<
    string,
    { fault: Parameters<Steering['steer']>[1]; left: number; answers: Map<string, Reply> }
  >();
  const log: LoggedRequest[] = [];

  const steering: Steering = {
    steer: (route, fault, times = Number.POSITIVE_INFINITY) =>
      void faults.set(route, { fault, left: times, answers: new Map() }),
    release: (route) => void (route === undefined ? faults.clear() : faults.delete(route)),
    requests: (route = '/') => log.filter((request) => isUnder(route, request)),
  };

  /** Records a request, then handles it with the fault of its route, if there is one. */
  async function meet(request: LoggedRequest, work: Work): Promise<Reply | 'hang' | 'cut'> {
    log.push(request);
    if (log.length > KEPT_REQUESTS) log.shift();
    const [route, steered] = [...faults].find(([one]) => isUnder(one, request)) ?? [];
    if (!route || !steered) return work(0);

    const { fault, answers } = steered;
    if (--steered.left <= 0) faults.delete(route);
    return applyFault(typeof fault === 'function' ? fault(request) : fault, request, work, answers);
  }

  return { steering, meet };
}

/**
 * Handles the request and returns the reply. If `ago` isn't 0, the reply shows the state of the chains that many
 * milliseconds ago.
 */
type Work = (ago: number) => Promise<Reply>;

async function applyFault(
  fault: Fault | undefined,
  request: LoggedRequest,
  work: Work,
  answers: Map<string, Reply>,
): Promise<Reply | 'hang' | 'cut'> {
  if (fault === undefined) return work(0);
  if (fault instanceof Reply || fault === 'hang') return fault;
  if (typeof fault === 'object' && 'wait' in fault) {
    await new Promise((resolve) => setTimeout(resolve, fault.wait));
    return applyFault(fault.fault, request, work, answers);
  }
  const question = JSON.stringify([request, String(request.query)]);
  const earlier = fault === 'stale' && answers.get(question);
  if (earlier) return earlier;
  if (fault === 'twice') await work(0);
  const reply = await work(typeof fault === 'object' && 'behind' in fault ? fault.behind : 0);
  answers.set(question, reply);
  if (fault === 'cut') return fault;
  return typeof fault === 'object' && 'after' in fault ? fault.after : reply;
}
