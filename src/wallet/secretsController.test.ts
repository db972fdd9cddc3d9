/*
 * Runs the controller together with the key store, the accounts, the address book and the referral
 * status, while the sandbox supplies the replies of the servers. The tests share one controller
 * and one set of stores, so everything is erased before each test. Most tests create a wallet
 * first, then cause a failure or a conflict, and read the stores to see what is left. Work that
 * the controller starts without waiting for it is polled.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import type { CoinId } from '@wallet-sdk/coins';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

const connection = { onLine: true };
// The tests switch `onLine` on this same object to take the phone offline. `vi.restoreAllMocks`
// doesn't undo a stubbed global, so the stub lasts for the whole file.
vi.stubGlobal('navigator', connection);
const sandbox = await startWalletSandbox();
/**
 * These imports are dynamic because static ones would be evaluated before the sandbox has started.
 */
const { SecretsController, tryToOpenStore } = await import('./secretsController');
const { beginErasure, finishErasure } = await import('./erasure');
const { findWalletWithoutSettings } = await import('./findWallet');
const { openAccountsStore } = await import('./accountsStore');
const { saveContact } = await import('./saveContact');
const { openContactsStore, Contact } = await import('./contactsStore');
const { statusStore } = await import('./status/statusStore');
const { walletSdk } = await import('./sdk');

const PIN = '482913';
/**
 * Eleven times "abandon" and then "about" make 12 words, the fewest that `restoreDefaultAccounts`
 * accepts. The words are fixed, so the addresses below are too.
 */
const WORDS = `${'abandon '.repeat(11)}about`;
const controller = new SecretsController();
/**
 * The order of the entries matters, because a test compares it with the order of the accounts. The
 * names are the keys, since ETH and BSC have the same address.
 */
const ADDRESSES = {
  'TRX Main Account': 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE',
  'BTC Main Account': 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu',
  'ETH Main Account': '0x9858EfFD232B4033E47d90003D41EC34EcaEda94',
  'LTC Main Account': 'ltc1qjmxnz78nmc8nq77wuxh25n2es7rzm5c2rkk4wh',
  'DGB Main Account': 'dgb1q9gmf0pv8jdymcly6lz6fl7lf6mhslsd72e2jq8',
  'DOGE Main Account': 'DBus3bamQjgJULBJtYXpEzDWQRwF5iwxgC',
  'DASH Main Account': 'XoJA8qE3N2Y3jMLEtZ3vcN42qseZ8LvFf5',
  'BNB Main Account': 'bnb1rxhz5vdv4fvdjye8gxqvfv0yvg20jtlwf4f38d',
  'XRP Main Account': 'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3',
  'BCH Main Account': 'qqyx49mu0kkn9ftfj6hje6g2wfer34yfnq5tahq3q6',
  'BSC Main Account': '0x9858EfFD232B4033E47d90003D41EC34EcaEda94',
};

const accounts = () => openAccountsStore().allObjects().records;

/**
 * Creates a wallet with an account for these coins only, because an account for each coin takes longer. An empty text
 * creates new recovery words.
 */
async function createWallet(words: string, ...families: CoinId[]) {
  // `generate` has to come first, because it erases the accounts database. Neither call sets
  // `isActive`, so a test that needs a wallet in use sets it itself.
  await controller.generate(PIN, words);
  for (const family of families) await controller.create(PIN, family);
}

beforeEach(async () => {
  connection.onLine = true;
  // A test may leave `isActive` set, and `generate` would then refuse to create the next wallet.
  await beginErasure();
  await finishErasure();
});
afterEach(() => vi.restoreAllMocks());

test('restoring a wallet creates one account for each coin, in the order of the coins', async () => {
  // Capitals, outer spaces and a double space after the first word must not change the wallet that
  // is restored.
  await controller.restoreDefaultAccounts(PIN, `  ${WORDS.toUpperCase().replace(' ', '  ')} `);
  expect(Object.fromEntries(accounts().map(({ name, address }) => [name, address]))).toEqual(ADDRESSES);
  // `toEqual` ignores the order of an object's keys, so the order is compared separately as a
  // list.
  expect(accounts().map(({ name }) => name)).toEqual(Object.keys(ADDRESSES));
  expect(await tryToOpenStore(PIN)).toBe(true);
  expect(await tryToOpenStore('000000')).toBe(false);
  await expect(
    controller.restoreDefaultAccounts(PIN, 'eleven words are not enough to restore a wallet from them'),
  ).rejects.toThrow('wrong mnemonic');
});

test('after two attempts to create a wallet, the key store contains the words of the second one, and no old accounts are left', async () => {
  const generate = walletSdk.generateKeyStore;
  // Delays the first call by 50 ms. If the two calls didn't run one after another, the first would
  // finish last and overwrite the words of the second.
  vi.spyOn(walletSdk, 'generateKeyStore').mockImplementationOnce(async (...request) => {
    await new Promise((resolve) => setTimeout(resolve, 50));
    return generate(...request);
  });
  const [first, second] = await Promise.all([controller.generate(PIN), controller.generate(PIN)]);
  const holds = ({ mnemonic }: typeof first) => controller.holdsMnemonic(PIN, mnemonic);
  expect(await holds(first)).toBe(false);
  expect(await holds(second)).toBe(true);
  expect(accounts()).toEqual([]);
});

test('a new wallet never replaces the key store of a wallet that is in use', async () => {
  await createWallet(WORDS);
  statusStore.isActive = true;
  // The refused call uses another PIN. If it had replaced the key store, the old PIN would no
  // longer open it below.
  await expect(controller.generate('000000')).rejects.toThrow('There is a wallet already');
  expect(await controller.holdsMnemonic(PIN, WORDS)).toBe(true);
});

test("a new account gets the next free vault number, and an account that exists already can't be added again", async () => {
  await createWallet(WORDS, 1, 2);
  const request = { accountName: 'Savings', coin: 1 as const, showOnHome: true, createdAt: Date.now() + 1 };
  // The main account has number 0 already. `addAccount` counts up in the request object itself, so
  // the test can read the number 1 from it afterwards.
  const create = { ...request, type: 'create' as const, vaultNumber: 0 };
  const { address } = await controller.addAccount(PIN, create);
  expect(address).toBe('TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2');
  expect(create.vaultNumber).toBe(1);
  const { privatekey: privateKey } = await SecretsController.accountBackup(PIN, 2, ADDRESSES['BTC Main Account']);
  const known = controller.addAccount(PIN, { ...request, coin: 2, type: 'import', vaultNumber: 0, privateKey });
  const watched = { ...request, coin: 2, type: 'watch', vaultNumber: 0 } as const;
  // A Bitcoin address of this kind means the same in capitals, so it must be recognized as the
  // existing account.
  const typed = controller.addAccount(PIN, { ...watched, publicKey: ADDRESSES['BTC Main Account'].toUpperCase() });
  const refusal = { name: 'AccountMnemonicError', message: 'account already exists' };
  await expect(known, 'the same private key').rejects.toMatchObject(refusal);
  await expect(typed, 'the same address').rejects.toMatchObject(refusal);
  await expect(SecretsController.accountBackup('000000', 1, address)).rejects.toThrow('not found for this pin');
});

test("if the account of one coin can't be created, the others are, and a later unlock creates the missing one", async () => {
  const add = walletSdk.addAccount;
  // Fails for one coin on every call until the mocks are restored. The other 10 of the 11 coins
  // reach the real function, which was saved before the spy replaced it.
  vi.spyOn(walletSdk, 'addAccount').mockImplementation((pin, coin, ...rest) =>
    coin === 16 ? Promise.reject(new Error('not now')) : add(pin, coin, ...rest),
  );
  await expect(controller.restoreDefaultAccounts(PIN, WORDS)).rejects.toThrow('error_restore_subaccounts');
  expect(accounts()).toHaveLength(10);
  const registered = () => sandbox.requests('/push').at(-1)?.body;
  // The controller doesn't wait for the registration of the device, so the request may arrive
  // after the error.
  await vi.waitFor(() => expect(registered()).toMatchObject({ addresses: expect.objectContaining({ length: 10 }) }));
  vi.restoreAllMocks();
  expect(await controller.runCoinMigration(PIN)).toBe(true);
  expect(accounts().map(({ family }) => family)).toContain(16);
  expect(accounts()).toHaveLength(11);
});

test("an account whose record is missing gets it back, and one whose record can't be saved is removed from the key store", async () => {
  await createWallet(WORDS, 5);
  // Deletes the record and leaves the account in the key store. `create` is then told that the
  // account exists, finds its address by type and vault number, and writes the record again.
  await openAccountsStore().deleteAccount(ADDRESSES['LTC Main Account'], 5);
  expect((await controller.create(PIN, 5)).address).toBe(ADDRESSES['LTC Main Account']);
  // The cast gets a text past the type check, so that the key store accepts the account and the
  // database then refuses its record. Number 3 has to be gone from the key store afterwards.
  const request = { accountName: 'Broken', coin: 5 as const, showOnHome: 'yes' as never, createdAt: 1 };
  await expect(controller.addAccount(PIN, { ...request, type: 'create', vaultNumber: 3 })).rejects.toThrow(
    'showOnHome',
  );
  expect((await walletSdk.listAccounts(PIN, 5)).map(({ vaultNumber }) => vaultNumber)).toEqual([0]);
});

test('lost accounts are restored from the key store, and a wallet is found although its settings were lost', async () => {
  await controller.restoreDefaultAccounts(PIN, WORDS);
  const before = accounts().map(({ name, address }) => [name, address]);
  await openAccountsStore().deleteAll();
  // This does nothing unless the accounts database is empty. The names match because accounts with
  // vault number 0 get their default names back.
  await controller.restoreLostAccounts(PIN);
  expect(accounts().map(({ name, address }) => [name, address])).toEqual(before);

  await findWalletWithoutSettings();
  expect(statusStore.isActive, 'the stored settings take precedence').toBe(false);
  await statusStore.deleteAll();
  await findWalletWithoutSettings();
  expect(statusStore.isActive).toBe(true);
});

test('the remote address book keeps contacts that this phone has never read, and applies changes and deletions made here', async () => {
  // New words give a new main address, under which no other test has stored contacts.
  await createWallet('', 1);
  const contacts = openContactsStore();
  const add = async (name: string) => {
    contacts.save(new Contact(name, `T${name}`, `@${name}`, 1));
    await contacts.syncContacts(PIN);
  };
  /**
   * Reads the remote configuration, as an unlock of the wallet does. Returns the names in this phone's address book.
   */
  const unlocked = async () => {
    await controller.initConfigs(PIN);
    return contacts.contacts.records.map(({ name }) => name).sort();
  };
  await add('Ana');
  await add('Bea');

  // Simulates a restored wallet, whose address book is empty, on a phone that is offline during the unlock.
  await contacts.deleteAll();
  connection.onLine = false;
  // Offline, `initConfigs` returns before it reads anything. The next sync therefore starts from
  // an address book that lacks Ana and Bea, and must not delete them remotely.
  expect(await unlocked()).toEqual([]);
  connection.onLine = true;
  await add('Cleo');
  expect(contacts.contacts.records.map(({ name }) => name).sort()).toEqual(['Ana', 'Bea', 'Cleo']);
  await add('Dora');
  expect(await unlocked()).toEqual(['Ana', 'Bea', 'Cleo', 'Dora']);

  // The sync has to read the remote contacts before it writes, so it fails here and the changed
  // ids stay noted. Clea has Cleo's address and thus replaces that contact.
  sandbox.steer('/services', new Reply(503));
  await contacts.deleteByAddressAndFamily('TAna', 1);
  await contacts.updateAlias('TBea', 1, 'Beatriz', '@beatriz');
  await saveContact({ name: 'Clea', address: 'TCleo', alias: '@clea', family: 1 });
  expect(await contacts.syncContacts(PIN)).toBe(false);
  sandbox.release();
  expect(await unlocked()).toEqual(['Beatriz', 'Clea', 'Dora']);
  // The next unlock sends the changes that couldn't be sent before.
  await contacts.deleteAll();
  // The local address book was just emptied, so these names come from the server.
  expect(await unlocked()).toEqual(['Beatriz', 'Clea', 'Dora']);
  await add('Eve');
  await contacts.deleteAll();
  expect(await unlocked()).toEqual(['Beatriz', 'Clea', 'Dora', 'Eve']);
});

test('an earlier invitation that the back end has stored replaces the code of the link that started the app', async () => {
  statusStore.referral = 'FRIEND';
  // Has to be set before the wallet is created, because creating the first TRX account sends the
  // question.
  sandbox.steer('/referral', new Reply(200, { code: 'OTHER' }));
  await createWallet('', 1);
  await expect.poll(() => statusStore.referral).toBe('OTHER');
  expect(await statusStore.shouldShowReferralToast()).toEqual({ show: true, isAlreadyReferred: true, code: 'OTHER' });
});

test('the code of the link that started the app is linked once the wallet exists, and the user is told only after that', async () => {
  const announced = async () => (await statusStore.shouldShowReferralToast()).show;
  // Requests of earlier tests are still in the list, so the test counts from here.
  const earlier = sandbox.requests('/referral/v1/refer').length;
  const linked = () => sandbox.requests('/referral/v1/refer').length - earlier;
  statusStore.referral = 'FRIEND';
  await createWallet('', 1);
  // 503 isn't a refusal of the code, so `linkInvitation` throws and no code is stored as linked.
  // That is why the next migration tries again.
  sandbox.steer('/referral/v1/refer', new Reply(503));
  await controller.runReferralMigration();
  await expect.poll(linked).toBe(1);
  expect(await announced()).toBe(false);

  sandbox.release();
  await controller.runReferralMigration();
  await expect.poll(announced).toBe(true);
  expect(statusStore.current).toMatchObject({ referral: 'FRIEND', linkedReferral: 'FRIEND' });
  const before = linked();
  // `referral` and `linkedReferral` are equal now, so the migration ends without a request.
  await controller.runReferralMigration();
  expect(linked()).toBe(before);
});

test('if the back end refuses an invitation, the default code is linked without a message to the user', async () => {
  statusStore.referral = 'FRIEND1';
  await createWallet('', 1);
  const before = sandbox.requests('/referral/v1/refer').length;
  await controller.runReferralMigration();
  await expect.poll(() => statusStore.current).toMatchObject({ referral: 'PELORA', linkedReferral: 'PELORA' });
  expect((await statusStore.shouldShowReferralToast()).show).toBe(false);
  await controller.runReferralMigration();
  // The two requests are one for the refused code and one for the default code. The second
  // migration adds none.
  expect(sandbox.requests('/referral/v1/refer')).toHaveLength(before + 2);
});

test("a wallet can be created without delay while the referral back end doesn't answer", async () => {
  sandbox.steer('/referral', 'hang');
  await createWallet(WORDS);
  const before = Date.now();
  // It has to be the TRX account, since creating it starts the request that hangs here.
  await controller.create(PIN, 1);
  expect(Date.now() - before).toBeLessThan(1_000);
});
