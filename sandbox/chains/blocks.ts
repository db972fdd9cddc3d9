/** The blocks of a chain. They come with the clock, and everything about one follows from its height. */
import { createHash } from 'node:crypto';
import type { SandboxWorld } from '../types.ts';

const BLOCK_TIME = 3000;
/** Those of the past came more slowly, or chains as young as this would have had none. */
const PAST_BLOCK_TIME = 600_000;
/** So that a transaction can be seen waiting. */
const BLOCKS_TO_WAIT = 2;

export type Blocks = ReturnType<typeof createBlocks>;

export function createBlocks(world: SandboxWorld, coin: string, firstHeight: number) {
  const start = world.now();
  const blockTime = world.blockTimes[coin] ?? BLOCK_TIME;
  let mined = 0;
  const height = () => firstHeight + mined + Math.floor((world.now() - start) / blockTime);

  return {
    now: world.now,
    height,
    /** The block that will hold a transaction that arrives now. */
    next: () => height() + BLOCKS_TO_WAIT,
    /** A block of the past, for what happened before the sandbox started. */
    at: (time: number) => firstHeight - Math.max(1, Math.ceil((start - time) / PAST_BLOCK_TIME)),
    confirmations: (block: number) => Math.max(0, height() - block + 1),
    hash: (block: number) => createHash('sha256').update(`${coin}/${block}`).digest('hex'),
    /** Adds blocks without waiting; by default, as many as confirm all that came in. */
    mine(count = BLOCKS_TO_WAIT) {
      mined += count;
    },
  };
}
