/**
 * A second set of the sandbox's chains whose state is some time behind. Tests use it as a server that hasn't caught up
 * yet.
 */
import type { Chains, Change } from './chains/index.ts';
import type { createRouter } from './routes.ts';
import type { Clock } from './world.ts';

interface Copy {
  chains: Chains;
  findRoute: ReturnType<typeof createRouter>;
}

/**
 * Records every change of the chains and later repeats it on the second set of chains. `copy` creates the second set,
 * in the state that the chains had when the sandbox started.
 */
export function createPast(clock: Clock, copy: (now: () => number) => Copy) {
  const changes: { time: number; change: Change }[] = [];
  let time = clock.now();
  let past: Copy | undefined;

  return {
    note: (change: Change) => void changes.push({ time: clock.now(), change }),
    /**
     * Returns a route that replies as the chains were `ago` milliseconds ago. For this, the second set of chains is
     * brought to that state. The second set can't go back in time, so the route shows a later state if an earlier call
     * has already asked for one.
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
