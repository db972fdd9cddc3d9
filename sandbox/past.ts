/**
 * A second set of the sandbox's chains that is some time behind. Tests use it as a server that hasn't caught up yet.
 */
import type { Chains, Change } from './chains/index.ts';
import type { createRouter } from './routes.ts';
import type { Clock } from './world.ts';

interface Copy {
  chains: Chains;
  findRoute: ReturnType<typeof createRouter>;
}

/**
 * Records every change of the chains, and repeats it on the second set when its time has come. `copy` creates that set
 * as the chains were when the sandbox started.
 */
export function createPast(clock: Clock, copy: (now: () => number) => Copy) {
  const changes: { time: number; change: Change }[] = [];
  let time = clock.now();
  let past: Copy | undefined;

  return {
    note: (change: Change) => void changes.push({ time: clock.now(), change }),
    /**
     * Finds a route that answers as the chains were `ago` milliseconds ago. The second set can't go back, so it never
     * shows an earlier state than the last time.
     */
    findRoute(method: string, path: string, ago: number) {
      past ??= copy(() => time);
      const until = Math.max(time, clock.now() - ago);
      for (let next = changes[0]; next && next.time <= until; next = changes[0]) {
        time = next.time;
        past.chains.repeat(next.change);
        changes.shift();
      }
      time = until;
      return past.findRoute(method, path);
    },
  };
}
