/*
 * Runs the chart, price, rating and balance rules on small fixed inputs and compares the results
 * with values worked out by hand. The tests share no data. Only the rating test depends on the
 * current time, so it moves the clock, and the hook below puts the real one back after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { getDecimalPlaces, getLabels, getROI, nextRatingTime, orderBalancesV2, snakeToCamelCase } from './rules';

afterEach(() => void vi.useRealTimers());

test.each([
  [5, [0, 1, 2, 3, 4]],
  [6, [0, 1, 2, 3, 4, 5]],
  [24, [0, 4, 8, 12, 16, 20]],
  [100, [0, 16, 32, 48, 64, 80, 96]],
])('a chart with %s points has labels at the points %j', (count, places) => {
  // With 24 points the step is 24 / 6 = 4. With 5 points the division truncates to 0, so the step
  // falls back to 1. With 100 points the step is 16, which gives a seventh label at 96.
  const points = Array.from({ length: count }, (_, index) => ({ hour: `${index}`, value: '1' }));
  expect(getLabels(points)).toEqual(places.map((index) => ({ index, hour: `${index}` })));
});

test('price labels below one have more decimals', () => {
  expect(getDecimalPlaces([0.5, 0.2])).toBe(6);
  // A single price of 1 is enough for two decimals, because the limit itself doesn't count as
  // below 1.
  expect(getDecimalPlaces([0.5, 1])).toBe(2);
});

test.each([
  [0.5, 0.75, '50.00'],
  [2, 2, '0.00'],
  [4, 1, '-75.00'],
  [undefined, 1, 'NaN'],
  [0, 1, 'Infinity'],
])('a price that changes from %s to %s has gained %s %', (initialPrice, price, gain) =>
  expect(getROI(initialPrice, price)).toBe(gain),
);

test('the names of rating categories are converted to the keys of their texts', () => {
  expect(snakeToCamelCase('white_paper_rating')).toBe('whitePaperRating');
  expect(snakeToCamelCase('team_ROI')).toBe('teamRoi');
});

test('a token can be rated again after ten days', () => {
  const rated = Date.UTC(2026, 0, 1);
  const daysLater = (days: number) => vi.setSystemTime(rated + days * 86_400_000);
  daysLater(10);
  expect(nextRatingTime(rated)?.valueOf()).toBe(rated + 864_000_000);
  // This is 8.64 seconds past the ten days. At exactly ten days the date is still returned, since
  // it isn't before the current time.
  daysLater(10.0001);
  expect(nextRatingTime(rated)).toBeNull();
  expect(nextRatingTime(0)).toBeNull();
  expect(nextRatingTime(undefined)).toBeNull();
});

test("the wallet's own coins come first, then tokens missing from the given order, then the others in that order", () => {
  const rows = ['b', 'a', '2', 'new', 'empty', 'extra', '1'].map((id) => ({
    id,
    balance: /^[ab]|new/.test(id) ? 1 : '0',
  }));
  // "empty" is dropped because it has no balance and isn't in the extra ids. "new" and "extra"
  // both get the index -1, so the stable sort keeps them in their input order.
  const order = orderBalancesV2([undefined, ...rows], ['extra'], ['a', 'b']).map(({ id }) => id);
  expect(order).toEqual(['2', '1', 'new', 'extra', 'a', 'b']);
});
