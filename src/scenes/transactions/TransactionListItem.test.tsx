// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { expect, test } from 'vitest';
import { type TransactionRow, TransactionStatus } from '@/services/chains/types';
import { TransactionListItem } from './TransactionListItem';

const ROW: TransactionRow = {
  ...{ id: 'hash', block: null, type: 'Transfer', amount: 5, formatedAmount: '5', tokenId: '1', tokenName: 'TRX' },
  ...{ timestamp: 0, time: 0, contractAddress: [], from: ['Ana'], to: ['Rui'], confirmed: false, swap: null, fees: {} },
  ...{ status: TransactionStatus.UNCONFIRMED, iconName: '', description: '', addresses: ['Ana', 'Rui'], isSend: true },
};

test('a row that is cut by the edge of the screen tells, too, that the money arrived', async () => {
  const { page, render } = renderer();
  const show = (changes: Partial<TransactionRow>) =>
    // As the list hands it over while less than nine tenths of it are on screen.
    render(<TransactionListItem item={{ ...ROW, ...changes, visible: false } as TransactionRow} />);
  await show({});
  expect(page.textContent).toContain('Unconfirmed');
  await show({ confirmed: true, status: TransactionStatus.SUCCEED });
  expect(page.textContent).toContain('Confirmed');
});
