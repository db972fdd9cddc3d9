/** Time limits, waiting, and the age of data. */
import { inTime } from '@wallet-sdk/inTime';

/**
 * Time limit in milliseconds for requests while the app starts or a wallet is created. Shorter than for other requests,
 * because the user can't do anything else meanwhile.
 */
export const START_TIME_LIMIT = 5_000;

const UNITS = { second: 1000, minute: 60_000, hour: 3_600_000 } as const;

/**
 * Returns whether data must be refreshed. That is the case if the data was never refreshed, or if the last refresh is
 * more than `n` units ago. A last refresh in the future means that the device's clock was set back, so the data must be
 * refreshed, too.
 */
export const syncExpired = (last: number | null | undefined, n = 1, unit: keyof typeof UNITS = 'minute') =>
  !last || last < Date.now() - n * UNITS[unit] || last > Date.now();

export const sleep = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds));

/**
 * Resolves with the result of `answer`, or with null if that takes longer than `START_TIME_LIMIT`. Used for data that
 * the first screens can do without.
 */
export const inStartTime = <Answer>(answer: Promise<Answer>) => inTime(answer, START_TIME_LIMIT);
