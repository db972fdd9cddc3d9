import { sleep } from './time';

/** Milliseconds until what couldn't be read is asked for again. */
export const PAUSE = 5_000;

/** Reads again and again while somebody waits for it: the connection may come back any time. */
export async function untilRead(read: () => Promise<boolean>, isWaiting: () => boolean) {
  while (isWaiting() && !(await read())) await sleep(PAUSE);
}
