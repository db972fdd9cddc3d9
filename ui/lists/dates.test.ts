/*
 * Checks the wording of past, relative and remaining times with the clock frozen at noon on 20 May
 * 2024, so that day limits and distances do not depend on when the tests run.
 */
import dayjs from 'dayjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { getDaysTo, postFormat } from './dates';

beforeEach(() => vi.useFakeTimers({ now: new Date(2024, 4, 20, 12) }));
afterEach(() => vi.useRealTimers());

it('shows the date of days before today, and the distance from now for today and later', () => {
  expect(postFormat(new Date(2024, 4, 19, 23, 59))).toBe('19 May 2024');
  expect(postFormat(new Date(2024, 4, 20, 0, 1))).toBe('12 hours ago');
  expect(postFormat(new Date(2024, 4, 22, 12))).toBe('in 2 days');
});

// Units are cut, not rounded: 30 hours give 1 whole day, and 90 minutes give 1 hour.
it.each([
  [30 * 60, '1 Days'],
  [90, '1 hours'],
  [59, '59 Minutes'],
  [-1, '-1 Minutes'],
])('shows %i minutes as %s', (minutes, text) => {
  expect(getDaysTo(dayjs().add(minutes, 'minute'))).toBe(text);
});
