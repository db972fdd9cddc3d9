/** How long something takes, and how long ago it was. */
import { inTime } from '@wallet-sdk/inTime';

/** What start-up and wallet creation wait for must give up sooner than the rest. */
export const START_TIME_LIMIT = 5_000;

const UNITS = { second: 1000, minute: 60_000, hour: 3_600_000 } as const;

/** Whether something was last done so long ago, or never, that it is to be done again. A time to come is a wrong clock's. */
export const syncExpired = (last: number | null | undefined, n = 1, unit: keyof typeof UNITS = 'minute') =>
  !last || last < Date.now() - n * UNITS[unit] || last > Date.now();

export const sleep = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds));

/** For what the first screens can do without, and must not wait for. */
export const inStartTime = <Answer>(answer: Promise<Answer>) => inTime(answer, START_TIME_LIMIT);
