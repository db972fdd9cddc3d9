/*
 * Feeds CMS text blocks to the parser and checks the duplicates, defaults, token badges and icon
 * addresses of the resulting assets.
 */
import { expect, test } from 'vitest';
import { parseSimplexCryptoList } from './cryptos';

const entry = (more: object) => ({
  text: JSON.stringify({ id: '2', name: 'Bitcoin', family: 2, precision: 8, ...more }),
});

test('buyable assets: the first entry of each id counts, and tokens get the badge of their standard', () => {
  const token = { id: 'TAbc', family: 1, isTRC20: true };
  // `others` takes whatever follows the first two assets, so it is empty only if the second entry
  // with the id 2 was dropped.
  const [bitcoin, tron, ...others] = parseSimplexCryptoList([entry({}), entry({ name: 'Other' }), entry(token)]);
  expect(others).toEqual([]);
  expect(bitcoin).toMatchObject({ name: 'Bitcoin', abbr: '', familyIcon: null, badgeLabel: null, fixed: false });
  expect(tron).toMatchObject({ badgeLabel: 'TRC20', icon: expect.stringContaining('/TRX/tabc.png') });
  expect(tron?.familyIcon?.uri).toContain('/TRX/1.png');
  expect(() => parseSimplexCryptoList([{ text: 'no JSON' }])).toThrow();
});
