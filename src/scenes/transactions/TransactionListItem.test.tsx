// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { act } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { type TransactionRow, TransactionStatus } from '@/services/chains/types';
import { TransactionListItem } from './TransactionListItem';

/**
 * An unconfirmed transfer that the tests copy and change. The names are short enough to be
 * recognised in a row.
 */
const ROW: TransactionRow = {
  id: 'hash',
  block: null,
  type: 'Transfer',
  amount: 5,
  formatedAmount: '5',
  tokenId: '1',
  tokenName: 'TRX',
  timestamp: 0,
  time: 0,
  contractAddress: [],
  from: ['Ana'],
  to: ['Rui'],
  confirmed: false,
  swap: null,
  fees: {},
  status: TransactionStatus.UNCONFIRMED,
  iconName: '',
  description: '',
  addresses: ['Ana', 'Rui'],
  isSend: true,
};

afterEach(() => vi.useRealTimers());

test('the age of a transaction is updated while its row is shown', async () => {
  vi.useFakeTimers();
  const { page, render } = renderer();
  // Read after the clock is faked, so the age starts at zero on the same clock that is advanced
  // below.
  const item = { ...ROW, timestamp: Date.now() };
  await render(<TransactionListItem item={item} />);
  expect(page.textContent).toContain('a few seconds ago');
  // Two hours in milliseconds. Nothing is rendered again by the test, so the new text must come
  // from the row's own timer.
  await act(() => vi.advanceTimersByTime(2 * 3_600_000));
  expect(page.textContent).toContain('2 hours ago');
});

test('a row that is only partly visible also shows that the payment was confirmed', async () => {
  const { page, render } = renderer();
  const show = (changes: Partial<TransactionRow>) =>
    // `VisibilityFlatList` sets `visible` to false while less than 90 % of the row is on the screen.
    render(<TransactionListItem item={{ ...ROW, ...changes, visible: false } as TransactionRow} />);
  await show({});
  expect(page.textContent).toContain('Unconfirmed');
  // The item is a new object, but the row compares field by field and redraws because `confirmed`
  // and `status` differ. The check is case-sensitive, so a leftover "Unconfirmed" wouldn't pass.
  await show({ confirmed: true, status: TransactionStatus.SUCCEED });
  expect(page.textContent).toContain('Confirmed');
});
