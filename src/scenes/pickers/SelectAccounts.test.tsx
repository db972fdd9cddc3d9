// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { ACCOUNT_TYPE, COIN } from '@wallet-sdk/coins';
import { Provider } from 'react-redux';
import { expect, test, vi } from 'vitest';
import { configureStore } from '@/store/store';
import SelectAccounts from './SelectAccounts';
import SelectAccountsPay from './SelectAccountsPay';

/**
 * The address is derived from the name, so `Savings` is reported as `TSavings` in the expectations
 * below.
 */
const row = (name: string, type: number = ACCOUNT_TYPE.MNEMONIC) => ({
  name,
  type,
  address: `T${name}`,
  alias: null,
  value: '1.00',
  assetName: 'ZEL',
  assetId: 'T1',
});

test("the account chooser for payments reports the choice or its cancellation, and doesn't change the wallet's selection", async () => {
  const store = configureStore();
  const { selectAccounts } = store.getState();
  const rows = [row('Watched', ACCOUNT_TYPE.READONLY), row('Main'), row('Savings')];
  // A preloaded slice has to be complete, so the defaults are taken from a first store and only
  // the rows are replaced.
  const shown = configureStore({ selectAccounts: { ...selectAccounts, selectAccounts: rows } });
  const selection = shown.getState().assetControl;
  // Collects all callbacks in one list, so that their order is checked too.
  const told: string[] = [];
  const { page, press, render } = renderer();
  await render(
    <Provider store={shown}>
      <SelectAccountsPay
        componentId="pay"
        isSwap
        item={{ family: COIN.TRX }}
        hideWatchMode
        canShowSelectFamilyList={false}
        goBack={async () => void told.push('closed')}
        onSubmit={(address) => told.push(address)}
        onCancel={() => told.push('cancelled')}
      />
    </Provider>,
  );

  expect(page.textContent).not.toContain('Watched');
  // Index 1 is `Savings`, because the hidden watch-only account doesn't count: `Main` has index 0.
  await press('select-account-1');
  // The screen has to close before the address is reported.
  await vi.waitFor(() => expect(told).toEqual(['closed', 'TSavings']));
  // The `goBack` of this test only records the call. The picker therefore stays mounted, and its
  // back button can still be pressed.
  await press('navigation-header-back-button');
  await vi.waitFor(() => expect(told.slice(2)).toEqual(['closed', 'cancelled']));
  // `toBe` compares the reference, so even an equal copy of the slice would fail.
  expect(shown.getState().assetControl).toBe(selection);
});

test('if all accounts are watch-only and these are hidden, the chooser says that there are none', async () => {
  const { selectAccounts } = configureStore().getState();
  // The listed chain equals `allowedFamily`. Otherwise the picker would regard the accounts as
  // still loading and show no message.
  const listed = { selectAccounts: [row('Watched', ACCOUNT_TYPE.READONLY)], selectAccountsFamily: COIN.ETH };
  const { page, render } = renderer();
  await render(
    <Provider store={configureStore({ selectAccounts: { ...selectAccounts, ...listed } })}>
      <SelectAccounts componentId="chooser" allowedFamily={COIN.ETH} hideWatchMode goBack={async () => {}} />
    </Provider>,
  );
  expect(page.textContent).toContain('Nothing found');
});
