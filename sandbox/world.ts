/** Creates what all back ends share: a clock that tests can set, and random numbers that depend only on the seed. */
import type { SandboxWorld } from './types.ts';

export interface Clock {
  now(): number;
  /** Stops the clock at this time, in milliseconds since 1970. */
  set(time: number): void;
  advance(milliseconds: number): void;
}

export function createClock(start?: number): Clock {
  let stoppedAt = start;
  let ahead = 0;
  return {
    now: () => (stoppedAt ?? Date.now()) + ahead,
    set(time) {
      stoppedAt = time;
      ahead = 0;
    },
    advance(milliseconds) {
      ahead += milliseconds;
    },
  };
}

/** FNV-1a hash of a name, as a seed for random numbers. Names that differ in one letter get very different seeds. */
const hash = (text: string) =>
  [...text].reduce((sum, letter) => Math.imul(sum ^ letter.charCodeAt(0), 16777619), -2128831035);

/** Returns a generator of pseudo-random numbers between 0 and 1 (the algorithm Mulberry32). */
function numbersFrom(seed: number) {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

export const createWorld = ({ now }: Pick<Clock, 'now'>, seed: string, blockTimes = {}): SandboxWorld => ({
  now,
  blockTimes,
  random: (name) => numbersFrom(hash(`${seed}/${name}`)),
});
