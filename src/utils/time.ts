/** Whether something was last done so long ago, or never, that it is to be done again. */
const UNITS = { second: 1000, minute: 60_000, hour: 3_600_000 } as const;

export const syncExpired = (last: number | null | undefined, n = 1, unit: keyof typeof UNITS = 'minute') =>
  !last || last < Date.now() - n * UNITS[unit];
