/** Random decisions of a simulation. They depend only on its seed, so that each simulation can be repeated. */
import { createWorld } from '../sandbox/world.ts';

export function createChance(seed: string) {
  const random = createWorld({ now: () => 0 }, seed).random('chance');
  return {
    random,
    happens: (share: number) => random() < share,
    /** Returns a whole number from `min` to `max`, both included. */
    from: (min: number, max: number) => min + Math.floor(random() * (max - min + 1)),
    of: <Value>(...values: Value[]) => values[Math.floor(random() * values.length)] as Value,
  };
}

export type Chance = ReturnType<typeof createChance>;
