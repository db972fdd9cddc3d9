import { sleep } from './time';

/** Time between two attempts to read data, in milliseconds. */
export const PAUSE = 5_000;

/**
 * Calls `read` every few seconds until it resolves with true or `isWaiting` returns false. Without a connection, `read`
 * fails, but the connection may come back at any time.
 */
export async function retryUntilRead(read: () => Promise<boolean>, isWaiting: () => boolean) {
  while (isWaiting() && !(await read())) await sleep(PAUSE);
}
