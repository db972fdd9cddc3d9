// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { act } from 'react';
import { Provider } from 'react-redux';
import { beforeEach, expect, test, vi } from 'vitest';
import { typePins } from '@/navigation/testing';
import { answerDialog, currentDialog } from '@/platform/dialogs';
import { subscribeLayout } from '@/platform/navigation/navigation';
import { restartApp } from '@/platform/restart';
import { hardResetWalletData } from '@/store/resetWallet';
import { store } from '@/store/store';
import { statusStore } from '@/wallet/status/statusStore';
import { useWalletReset } from './useWalletReset';

vi.mock('@/store/resetWallet', () => ({ hardResetWalletData: vi.fn() }));
vi.mock('@/platform/restart', () => ({ restartApp: vi.fn() }));

const hearLayout = vi.fn();
subscribeLayout(hearLayout);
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

async function answer(text: string) {
  const dialog = await vi.waitUntil(currentDialog);
  if (dialog.kind !== 'alert') throw new Error('An action sheet');
  const index = dialog.buttons.findIndex((button) => button.text === text);
  await act(async () => answerDialog(dialog, index));
  return dialog.message;
}

const isErasing = () => document.body.textContent?.includes('Erasing');

beforeEach(async () => {
  vi.clearAllMocks();
  statusStore.isActive = true;
  const { render, press } = renderer();
  await render(
    <Provider store={store}>
      <Reset />
    </Provider>,
  );
  await press('reset');
});

test('whoever cancels is not even asked for the PIN', async () => {
  await answer('Cancel');
  expect(hearLayout).not.toHaveBeenCalled();
});

test.each([
  ['whose keys are refused stays', true],
  ['whose keys are gone already starts anew', false],
])('a wallet %s, and the failure is told', async (_, isActive) => {
  vi.mocked(hardResetWalletData).mockImplementationOnce(async () => {
    statusStore.isActive = isActive;
    throw new Error('refused');
  });
  await answer('Erase');
  expect(hardResetWalletData).toHaveBeenCalledWith('482913');
  expect(await answer('OK')).toBe('Error while reseting wallet');
  expect(vi.mocked(restartApp).mock.calls.length).toBe(isActive ? 0 : 1);
  expect(isErasing()).toBe(!isActive);
});
