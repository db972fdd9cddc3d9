/** Lets a test see what was asked of the sandbox, and make parts of it fail. */
import { Reply } from './types.ts';

export interface LoggedRequest {
  method: string;
  path: string;
  query: URLSearchParams;
  body: unknown;
}

/**
 * What a steered route does instead of its work: always this answer, or none at all. Or beside it: with "cut" it works,
 * and then breaks the connection; with "twice" the request came twice, and it is the second answer that arrives; with
 * `after` it works, and answers this; with "stale" it answers as it did to the same question the first time. With `wait`
 * the request comes so many milliseconds late, whether somebody still listens or not, and meets the other fault then.
 * With `behind` it answers as the chains stood so many milliseconds ago: for questions alone, since what the past is handed
 * the present never gets.
 */
export type Fault =
  Reply | 'hang' | 'cut' | 'twice' | 'stale' | { after: Reply } | { wait: number; fault?: Fault } | { behind: number };

export interface Steering {
  /**
   * `route` is the beginning of a path, such as "/wallet"; with a method, "POST /wallet", it means only that one. Where
   * one path takes many calls, "/node/xrp#submit" is one of them. After so many `times` the route works again. A function
   * decides anew for each request.
   */
  steer(route: string, fault: Fault | ((request: LoggedRequest) => Fault | undefined), times?: number): void;
  /** Lets a route work again; without a name, every one. */
  release(route?: string): void;
  /** What came in under a route, oldest first; only the latest thousand are kept. */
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

  /** Notes a request, and answers it as its route is steered. */
  async function meet(request: LoggedRequest, work: Work): Promise<Reply | 'hang' | 'cut'> {
    log.push(request);
    if (log.length > KEPT_REQUESTS) log.shift();
    const [route, steered] = [...faults].find(([one]) => isUnder(one, request)) ?? [];
    if (!route || !steered) return work(0);

    const { fault, answers } = steered;
    if (--steered.left <= 0) faults.delete(route);
    return suffer(typeof fault === 'function' ? fault(request) : fault, request, work, answers);
  }

  return { steering, meet };
}

/** Answers as things stood so many milliseconds ago. */
type Work = (ago: number) => Promise<Reply>;

async function suffer(
  fault: Fault | undefined,
  request: LoggedRequest,
  work: Work,
  answers: Map<string, Reply>,
): Promise<Reply | 'hang' | 'cut'> {
  if (fault === undefined) return work(0);
  if (fault instanceof Reply || fault === 'hang') return fault;
  if (typeof fault === 'object' && 'wait' in fault) {
    await new Promise((resolve) => setTimeout(resolve, fault.wait));
    return suffer(fault.fault, request, work, answers);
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
