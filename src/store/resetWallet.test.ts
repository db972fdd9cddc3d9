/*
 * Creates a wallet and a contact in a sandbox, tries to erase them with a wrong PIN and then with
 * the right one, and compares after each attempt what the key store, the status and the two
 * databases still hold.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { expect, test, vi } from 'vitest';

vi.stubGlobal('navigator', { onLine: false });
await startWalletSandbox({ startingCoins: false });
/**
 * Imported dynamically, because static imports would run before the sandbox has started.
 */
const { hardResetWalletData } = await import('./resetWallet');
const { getSecretsController, tryToOpenStore } = await import('@/wallet/secretsController');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { Contact, openContactsStore } = await import('@/wallet/contactsStore');
const { statusStore } = await import('@/wallet/status/statusStore');

const PIN = '482913';

test("a wallet is erased completely, or not at all if its keys can't be erased", async () => {
  const controller = await getSecretsController();
  await controller.generate(PIN);
  await controller.create(PIN, 3);
  openContactsStore().save(new Contact('Ana', '0x01', '@ana', 3));
  statusStore.change({ isActive: true, biometry: true, encryptedPin: 'sealed' });
  const left = async () => {
    // A rejected attempt to open the key store counts the same as `false`.
    const { isActive, biometry, encryptedPin } = statusStore.current;
    const records = [openAccountsStore().allObjects().records.length, openContactsStore().contacts.records.length];
    return { canOpen: await tryToOpenStore(PIN).catch(() => false), isActive, biometry, encryptedPin, records };
  };
  const whole = { canOpen: true, isActive: true, biometry: true, encryptedPin: 'sealed', records: [1, 1] };

  // The key store rejects this PIN before `eraseWallet` is reached, so the records and the status
  // stay too.
  await expect(hardResetWalletData('000000')).rejects.toThrow();
  expect(await left()).toEqual(whole);
  await hardResetWalletData(PIN);
  expect(await left()).toEqual({ canOpen: false, isActive: false, biometry: false, encryptedPin: '', records: [0, 0] });
});
