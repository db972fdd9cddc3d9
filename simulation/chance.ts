/** All chance of a run follows from its seed. */
import { createWorld } from '../sandbox/world.ts';

export function createChance(seed: string) {
  const random = createWorld({ now: () => 0 }, seed).random('chance');
  return {
    random,
    happens: (share: number) => random() < share,
    /** A whole number, both ends included. */
    from: (least: number, most: number) => least + Math.floor(random() * (most - least + 1)),
    of: <Value>(...values: Value[]) => values[Math.floor(random() * values.length)] as Value,
  };
}

export type Chance = ReturnType<typeof createChance>;
