// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { ACCOUNT_TYPE, COIN } from '@wallet-sdk/coins';
import { act } from 'react';
import { Provider } from 'react-redux';
import { beforeEach, expect, test, vi } from 'vitest';
import { typePins } from '@/navigation/testing';
import { answerDialog, currentDialog } from '@/platform/dialogs';
import { subscribeLayout } from '@/platform/navigation/navigation';
import { restartApp } from '@/platform/restart';
import { hardResetWalletData } from '@/store/resetWallet';
import { store } from '@/store/store';
import { openAccountsStore } from '@/wallet/accountsStore';
import { statusStore } from '@/wallet/status/statusStore';
import { useWalletReset } from './useWalletReset';

// Drives the reset hook through its real alerts in a small component, with only the erasing and
// the restart replaced by mocks. Before each test the reset button is pressed, so a test begins
// with the warning open and continues by answering it. The status store and the accounts store are
// shared by the tests, so what one test writes there is still present in the next unless it is set
// again.
vi.mock('@/store/resetWallet', () => ({ hardResetWalletData: vi.fn() }));
vi.mock('@/platform/restart', () => ({ restartApp: vi.fn() }));

/**
 * Subscribed once for all tests. Clearing the mocks removes the recorded calls but not the
 * subscription.
 */
const hearLayout = vi.fn();
subscribeLayout(hearLayout);
// The erase test expects this same PIN to reach hardResetWalletData.
typePins('482913');

function Reset() {
  const { start, progress } = useWalletReset();
  return (
    <>
      <button type="button" data-testid="reset" onClick={start} />
      {progress}
    </>
  );
}

/** Presses a button of the open alert, and returns the alert's message. */
async function answer(text: string) {
  // An alert may open a moment after the press. The error makes waitFor try again until there is
  // one.
  const dialog = await vi.waitFor(() => {
    const open = currentDialog();
    if (open?.kind !== 'alert') throw new Error('No alert is open');
    return open;
  });
  const index = dialog.buttons.findIndex((button) => button.text === text);
  await act(async () => answerDialog(dialog, index));
  return dialog.message;
}

let press: ReturnType<typeof renderer>['press'];
const isErasing = () => document.body.textContent?.includes('Erasing');

beforeEach(async () => {
  vi.clearAllMocks();
  // One case below sets this to false in the shared store, so it has to be restored.
  statusStore.isActive = true;
  const page = renderer();
  press = page.press;
  await page.render(
    <Provider store={store}>
      <Reset />
    </Provider>,
  );
  await press('reset');
});

test('a user who cancels is not asked for the PIN', async () => {
  await answer('Cancel');
  expect(hearLayout).not.toHaveBeenCalled();
});

test('the warning mentions private keys only if the wallet has an imported account', async () => {
  const keys = /Keep the private keys of imported ones/;
  const account = { family: COIN.ETH, name: 'Savings', alias: 'savings', hide: true, showOnHome: false, createdAt: 1 };
  const addAccount = (type: number) =>
    openAccountsStore().save({ ...account, id: `3-0x${type}`, address: `0x${type}`, type });
  for (const type of [ACCOUNT_TYPE.MNEMONIC, ACCOUNT_TYPE.READONLY]) addAccount(type);
  // This alert was opened before the accounts were added. It must be closed and the reset started
  // again to get a warning that takes them into account.
  await answer('Cancel');
  await press('reset');
  expect(await answer('Cancel')).not.toMatch(keys);
  addAccount(ACCOUNT_TYPE.PRIVATEKEY);
  await press('reset');
  expect(await answer('Cancel')).toMatch(keys);
});

test.each([
  ['whose keys are refused stays', true],
  ['whose keys are gone already starts anew', false],
])('a wallet %s, and the user sees an error message', async (_, isActive) => {
  // Fails either before or after the wallet stops being active, depending on the case.
  vi.mocked(hardResetWalletData).mockImplementationOnce(async () => {
    statusStore.isActive = isActive;
    throw new Error('refused');
  });
  await answer('Erase');
  expect(hardResetWalletData).toHaveBeenCalledWith('482913');
  expect(await answer('OK')).toBe('Error while reseting wallet');
  // A wallet that is still active stays open: no restart, and the progress text disappears.
  // Otherwise the app restarts once and the progress text remains.
  expect(vi.mocked(restartApp).mock.calls.length).toBe(isActive ? 0 : 1);
  expect(isErasing()).toBe(!isActive);
});
