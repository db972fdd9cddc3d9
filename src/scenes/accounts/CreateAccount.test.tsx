// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { COIN } from '@wallet-sdk/coins';
import { act } from 'react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { typePins } from '@/navigation/testing';
import { currentDialog } from '@/platform/dialogs';
import { currentLayout } from '@/platform/navigation/navigation';
import { configureStore } from '@/store/store';
import { openAccountsStore } from '@/wallet/accountsStore';
import { walletSdk } from '@/wallet/sdk';
import { addAccounts } from './addAccounts';
import CreateAccount from './CreateAccount';

/**
 * Has no `0x` prefix. The first test types the key with the prefix and expects the SDK to get it
 * without.
 */
const KEY = '4c0883a69102937d6231471b5dbb6204fe5129617082792ae468d01a3f362318';
/**
 * Reads the store again on each call, so a check sees the accounts that are stored at that moment.
 */
const names = () =>
  openAccountsStore()
    .findAll()
    .records.map(({ name }) => name);

// Every network request gets an empty response. The wallet sends one, for example, to get push notifications for a new
// account.
vi.stubGlobal('fetch', async () => new Response('{}'));
// The tests share one accounts store, so accounts left by an earlier test would appear in
// `names()`.
beforeEach(() => openAccountsStore().deleteAll());
afterEach(() => void vi.restoreAllMocks());

test("if a private key can't be added, the user gets an error, no balance opens, and the key is removed from the form", async () => {
  const addAccount = vi.spyOn(walletSdk, 'addAccount').mockRejectedValue(new Error('no'));
  const { page, press, render } = renderer();
  await render(
    <Provider store={configureStore()}>
      <CreateAccount type="import" componentId="create" goBack={async () => {}} />
    </Provider>,
  );
  const field = page.querySelector('[data-testid=private-key-input] input') as HTMLInputElement;
  await act(() => {
    // React replaces the `value` property of the field itself to keep track of changes. Setting it
    // through the prototype bypasses that, so React sees a difference when the event arrives and
    // calls the change handler.
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field, `0x${KEY}`);
    field.dispatchEvent(new Event('input', { bubbles: true }));
  });
  const button = page.querySelector('[data-testid=add-account-button]');
  // The button may stay disabled for a while after the input. The empty `act` lets pending updates
  // finish before each check.
  await vi.waitFor(async () => {
    await act(async () => {});
    expect(button?.getAttribute('aria-disabled')).not.toBe('true');
  });
  // Set up before the press, so that the PIN can be entered as soon as it is asked for. The
  // returned function runs when the test ends.
  onTestFinished(typePins('482913'));
  await press('add-account-button');
  await vi.waitFor(() =>
    expect(currentDialog()).toMatchObject({ message: 'The account could not be added. Please try again.' }),
  );
  // The fourth argument carries the secret.
  expect(addAccount.mock.lastCall?.[3]).toEqual({ privateKey: KEY });
  await vi.waitFor(() => expect(field.value).toBe(''));
  // Neither a main screen nor a modal has opened after the failure.
  expect(currentLayout()).toMatchObject({ root: [], modals: [] });
  expect(names()).toEqual([]);
});

test('if one of several new accounts fails, the others are still added', async () => {
  // The empty address marks the call that fails: the first call returns 0x01, the second throws,
  // and the third returns 0x03.
  const addresses = ['0x01', '', '0x03'];
  vi.spyOn(walletSdk, 'listAccounts').mockResolvedValue([]);
  vi.spyOn(walletSdk, 'addAccount').mockImplementation(async () => {
    const address = addresses.shift();
    if (!address) throw new Error('no');
    return { address };
  });
  const request = { type: 'create', family: COIN.ETH, name: 'Mine', address: '', showOnHome: true } as const;
  // Three accounts are requested and two succeed. The failure leaves no gap in the numbering, so
  // 0x03 becomes "Account 2", and the requested name "Mine" isn't used.
  const added = await addAccounts('482913', { ...request, count: 3 });
  expect(added).toMatchObject([
    { name: 'Account 1', address: '0x01' },
    { name: 'Account 2', address: '0x03' },
  ]);
  // The store must agree with the returned list, so the failed account leaves no record behind.
  expect(names()).toEqual(['Account 1', 'Account 2']);
});
