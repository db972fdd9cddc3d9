/** The chains as they stood a while ago: a second set of them, to which everything happens later. */
import type { Chains, Change } from './chains/index.ts';
import type { createRouter } from './routes.ts';
import type { Clock } from './world.ts';

interface Copy {
  chains: Chains;
  findRoute: ReturnType<typeof createRouter>;
}

/** `copy` makes them anew, as they were at the sandbox's start. */
export function createPast(clock: Clock, copy: (now: () => number) => Copy) {
  const changes: { time: number; change: Change }[] = [];
  let time = clock.now();
  let past: Copy | undefined;

  return {
    note: (change: Change) => void changes.push({ time: clock.now(), change }),
    /** It never goes back to what was before an earlier answer. */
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
