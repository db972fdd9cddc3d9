/**
 * The blocks of a chain. New blocks appear as the sandbox's clock advances. A block's hash depends only on the chain
 * and the block's height.
 */
import { createHash } from 'node:crypto';
import type { SandboxWorld } from '../types.ts';

const BLOCK_TIME = 3000;
/**
 * Time between two blocks before the sandbox started, in milliseconds. If these blocks were also only three seconds
 * apart, payments made weeks ago would need blocks below height zero.
 */
const PAST_BLOCK_TIME = 600_000;
/** Number of blocks until a new transaction is mined, so that the wallet can show it as pending for a while. */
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
    /** Height of the block that will contain a transaction that arrives now. */
    next: () => height() + BLOCKS_TO_WAIT,
    /** Returns the height of the block at `time`, which is before the sandbox started. */
    at: (time: number) => firstHeight - Math.max(1, Math.ceil((start - time) / PAST_BLOCK_TIME)),
    confirmations: (block: number) => Math.max(0, height() - block + 1),
    hash: (block: number) => createHash('sha256').update(`${coin}/${block}`).digest('hex'),
    /** Adds blocks immediately. By default, as many as are needed to mine all pending transactions. */
    mine(count = BLOCKS_TO_WAIT) {
      mined += count;
    },
  };
}
