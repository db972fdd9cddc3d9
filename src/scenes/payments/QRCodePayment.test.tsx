// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { COIN } from '@wallet-sdk/coins';
import { act } from 'react';
import { Provider } from 'react-redux';
import { expect, test, vi } from 'vitest';
import { store } from '@/store/store';
import { formatInvoiceData } from '@/utils/invoice';
import { openAccountsStore } from '@/wallet/accountsStore';
import QRCodePayment from './QRCodePayment';

// Both invoices go through the same `render` with the same `componentId`, so the second one
// reaches a screen that is already mounted. That is the case in which leftovers of the first could
// show.
test('an invoice that a link opens while another one is shown replaces it completely', async () => {
  const tron = { id: String(COIN.TRX), name: 'Tron', abbr: 'TRX', precision: 6, balance: '0' };
  // The invoices carry the token's name and id but no abbreviation. This saved record has the
  // `abbr` with which the expected amounts end.
  await openAccountsStore().getBalancesController('TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE', COIN.TRX).save(tron, false);
  const { page, render } = renderer();
  const show = (amount: string, data: string) => {
    const asked = { amount, data, tokenName: 'Tron', tokenId: tron.id, currency: '' };
    const invoice = formatInvoiceData({ ...asked, address: 'TCc7PhZZ9Por46XLjikvTAuHd9WoZCVqCZ' });
    return act(async () => {
      await render(
        <Provider store={store}>
          <QRCodePayment componentId="payment" goBack={async () => {}} {...invoice} />
        </Provider>,
      );
    });
  };
  // Undefined as long as the element isn't rendered; `waitFor` then tries again.
  const textOf = (name: string) => page.querySelector(`[data-testid="payment-${name}"]`)?.textContent;
  const shown = () => ({ amount: textOf('amount'), description: textOf('description') });

  await show('12.5', 'Coffee');
  await vi.waitFor(() => expect(shown()).toEqual({ amount: '12.5 TRX', description: 'Coffee' }));
  // Amount and description both differ from the first invoice, so a leftover of either fails the
  // comparison.
  await show('912.5', 'Rent');
  await vi.waitFor(() => expect(shown()).toEqual({ amount: '912.5 TRX', description: 'Rent' }));
});
