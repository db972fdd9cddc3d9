// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { COIN } from '@wallet-sdk/coins';
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { parsePortfolio } from '@/store/assetRows';
import type { Asset } from '@/wallet/accounts/records';
import { TokenSectionsByFamily } from './TokenSectionsByFamily';

// The arrow isn't needed here, because the test reads the state from `aria-expanded`.
vi.mock('../shared/GradientArrow', () => ({ GradientArrow: () => null }));

/**
 * Every row gets the same family, so there is one heading and `isExpanded` can read the first
 * match.
 */
const rowsOf = (ids: readonly string[], amount: number) =>
  parsePortfolio(
    ids.map((id) => ({
      assetId: id,
      amount,
      price: 1,
      totalPrice: amount,
      currency: 'USD',
      updated_at: 0,
      isSum: true,
      asset: { id, name: id, abbr: id, family: COIN.TRX, precision: 6 } as Asset,
    })),
  ).list;

test('a collapsed section stays collapsed when the amounts are refreshed, and expands when a token is added', async () => {
  const { page, render } = renderer();
  const show = (ids: readonly string[], amount: number) =>
    render(<TokenSectionsByFamily tokenList={rowsOf(ids, amount)} amountVisible onPress={() => {}} />);
  const isExpanded = () => page.querySelector('[aria-expanded]')?.getAttribute('aria-expanded');

  await show(['ONE', 'TWO'], 1);
  expect(isExpanded()).toBe('true');
  await act(() => page.querySelector<HTMLElement>('[aria-expanded]')?.click());
  // Order and amounts change, but the sorted ids still join to `ONE,TWO`, the key stored when the
  // section was closed.
  await show(['TWO', 'ONE'], 2);
  expect(isExpanded()).toBe('false');
  // The key becomes `NEW,ONE,TWO`, which no longer matches the stored one, so the closed titles
  // are ignored.
  await show(['TWO', 'ONE', 'NEW'], 2);
  expect(isExpanded()).toBe('true');
});
