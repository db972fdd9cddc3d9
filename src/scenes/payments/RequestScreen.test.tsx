// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { COIN } from '@wallet-sdk/coins';
import { act } from 'react';
import { Provider } from 'react-redux';
import { expect, test, vi } from 'vitest';
import { configureStore } from '@/store/store';
import RequestScreen from './RequestScreen';

vi.mock('./RequestDetail', () => ({ RequestDetail: () => null }));
const findOpeningAmount = vi.fn(async () => '15');
vi.mock('@/services/chains/accountOpening', async (importOriginal) => ({
  ...(await importOriginal<typeof import('@/services/chains/accountOpening')>()),
  findOpeningAmount: () => findOpeningAmount(),
}));

test('an XRP account that is not active yet can only request an amount that activates it', async () => {
  const { assetControl } = configureStore().getState();
  const selectedAsset = assetControl.selectedAsset.with({
    id: '4',
    abbr: 'XRP',
    precision: 6,
    price: 2,
    currency: 'USD',
  });
  const store = configureStore({
    assetControl: { ...assetControl, family: COIN.XRP, currentAddress: 'rNew', selectedAsset },
  });
  findOpeningAmount.mockRejectedValueOnce(new Error('offline'));
  const { press, render } = renderer();
  await act(async () => {
    await render(
      <Provider store={store}>
        <RequestScreen componentId="request" goBack={async () => {}} />
      </Provider>,
    );
  });
  const says = (text: string) => vi.waitFor(() => expect(document.body.textContent).toContain(text));
  // Alerts are rendered outside the page's element, where `press` can't find their buttons.
  const pressAlert = (text: string) =>
    act(async () => {
      const buttons = [...document.querySelectorAll<HTMLElement>('[role=button]')];
      buttons.find((button) => button.textContent === text)?.click();
    });
  const type = (key: string) => press(`pin-pad-button-${key}`);

  await says('Check Account Error');
  await pressAlert('Retry');
  await says('Uninitialized Account');
  await pressAlert('Close');
  expect(document.body.textContent).not.toContain('Uninitialized Account');
  await type('2');
  await press('request-next-button');
  await says('a reserved balance of 15 XRP');
  await pressAlert('Close');
  await type('0');
  await press('request-next-button');
  await says('Description (Optional)');
  expect(document.body.textContent).not.toContain('Uninitialized Account');
  expect(findOpeningAmount).toHaveBeenCalledTimes(2);
});
