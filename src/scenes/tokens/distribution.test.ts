/*
 * Checks the calculations behind the portfolio charts with small hand-made lists: how a share is
 * rounded and limited, how rows become slices and legend entries, and how snapshots become one
 * value per day.
 */
import { expect, test } from 'vitest';
import { captionsList, definePercentage, generateDataFrame, parsePieChart } from './distribution';

const colors = { BTC: '#ffcb3f', ETH: '#3c77ae', OTHERS: '#3cbca5', NO_CRYPTO: '#27284e' } as const;

const worth = (name: string, totalPrice: number, displaySign: '≈' | '<' | '' = '≈') => ({
  id: name,
  name,
  totalPrice,
  displaySign,
  icon: 1,
  displayPrice: totalPrice.toFixed(2),
});

// One part of 200 is 0.5 % and is raised to 0.9, while 99.995 % is cut to 99.99. A total of zero
// or NaN gives 0.
test.each([
  [200, 1, 0.9],
  [200, 50, 25],
  [100_000, 99_995, 99.99],
  [7, 7, 100],
  [0, 5, 0],
  [Number.NaN, 5, 0],
])('of a total of %s, %s is %s %', (total, part, share) => expect(definePercentage(total, part)).toBe(share));

test('coins with a colour have their own slice, and all others share the last one', () => {
  // "Others" gets 0.1 + 19.9 + 0 = 20, because names are case-sensitive and "btc" has no colour.
  const list = [worth('ETH', 20), worth('USDT', 0.1, ''), worth('BTC', 60), worth('btc', 19.9), worth('DASH', 0)];
  const slices = parsePieChart(list, 100, colors);
  expect(slices).toMatchObject([
    { name: 'ETH', price: 20, displayPrice: '20.00' },
    { name: 'BTC', price: 60, displayPrice: '60.00' },
    { name: 'Others', price: 20, displayPrice: '20.00' },
  ]);
  expect(slices.at(-1)?.displaySign).toBe('≈');
  expect(captionsList(slices).map(({ name }) => name)).toEqual(['BTC', 'ETH', 'Others']);
  expect(captionsList(parsePieChart([worth('BTC', 9)], 9, colors)).map(({ price }) => price)).toEqual([100]);
});

test('an empty portfolio has a single slice', () => {
  expect(parsePieChart([worth('BTC', 0)], 0, colors)).toMatchObject([{ price: 1, color: colors.NO_CRYPTO }]);
});

test("a day has the value of each asset's last snapshot, and a day without snapshots has the value of the day before", () => {
  const at = (day: number, hour: number, assetId: string, totalPrice: number) => ({
    assetId,
    totalPrice,
    updated_at: new Date(2026, 2, day, hour).getTime(),
  });
  // Day 2 counts 7 + 10 = 17, and day 3 repeats it. Day 5 sums to 0, which also keeps the previous
  // 8.
  const snapshots = [at(2, 9, '1', 5), at(2, 18, '1', 7), at(2, 12, '2', 10), at(4, 1, '1', 8), at(5, 3, '1', 0)];
  const start = new Date(2026, 2, 1, 15);
  const end = new Date(2026, 2, 5, 16);
  expect(generateDataFrame(start, end, snapshots)).toEqual([0, 17, 17, 8, 8]);
});
