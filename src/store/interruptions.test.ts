/**
 * Simulates that the app dies after each single write to the phone's storage. Whatever the app was doing, the next
 * start must lead to a wallet that opens, or to the screens for creating or restoring one. It must never mix two
 * wallets. The simulated phone keeps its data while the app restarts: keychain, secrets, key-value entries and records.
 */
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { expect, test, vi } from 'vitest';

const phone = vi.hoisted(() => {
  const stores = new Map<string, Map<string, string>>();
  return {
    /** Returns a key-value store of the phone by its name. The keychain is one of them. */
    store(name: string) {
      const known = stores.get(name) ?? new Map<string, string>();
      stores.set(name, known);
      return known;
    },
    stores,
    records: new Map<string, string[]>(),
    writes: 0,
    /** The number of writes after which the app dies. All later writes throw. */
    lastWrite: Number.POSITIVE_INFINITY,
    write(change: () => void) {
      if (phone.writes >= phone.lastWrite) throw new Error('The app has died');
      phone.writes++;
      change();
    },
  };
});

vi.mock('@/config/coins', async (original) => ({ ...(await original<object>()), COINS: ['TRX', 'BTC', 'ETH'] }));
vi.mock('@/platform/stretchPin', () => ({
  // Derives a key from the PIN without the many slow iterations. The result is the same for any number of iterations.
  stretchPin: async (pin: string, salt: Uint8Array) => hmac(sha256, salt, utf8ToBytes(pin)),
}));
vi.mock('@/platform/biometrics', () => ({ deleteBiometricKey: async () => {} }));
vi.mock('@/platform/keyValueStore', () => {
  const entries = phone.store('entries');
  return {
    getItem: async (key: string) => entries.get(key) ?? null,
    setItem: async (key: string, value: string) => phone.write(() => entries.set(key, value)),
    removeItem: async (key: string) => phone.write(() => entries.delete(key)),
    eraseItemsExcept: async (kept: readonly string[]) =>
      phone.write(() => {
        for (const key of entries.keys()) if (!kept.includes(key)) entries.delete(key);
      }),
  };
});
vi.mock('expo-crypto', () => ({ getRandomValues: (bytes: Uint8Array<ArrayBuffer>) => crypto.getRandomValues(bytes) }));
vi.mock('expo-secure-store', () => {
  const keychain = phone.store('keychain');
  return {
    WHEN_UNLOCKED_THIS_DEVICE_ONLY: 1,
    getItemAsync: async (key: string) => keychain.get(key) ?? null,
    setItemAsync: async (key: string, value: string) => phone.write(() => keychain.set(key, value)),
    deleteItemAsync: async (key: string) => phone.write(() => keychain.delete(key)),
  };
});
vi.mock('expo-sqlite/kv-store', () => ({
  SQLiteStorage: class {
    private readonly texts: Map<string, string>;
    constructor(name: string) {
      this.texts = phone.store(name);
    }
    getItem = async (key: string) => this.texts.get(key) ?? null;
    setItem = async (key: string, value: string) => phone.write(() => this.texts.set(key, value));
    removeItem = async (key: string) => phone.write(() => this.texts.delete(key));
    clear = async () => phone.write(() => this.texts.clear());
    getLengthAsync = async () => this.texts.size;
  },
}));
vi.stubGlobal('navigator', { onLine: false });
vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')));
vi.spyOn(console, 'error').mockReturnValue();

const OLD = { pin: '482913', words: `${'abandon '.repeat(11)}about`, tron: 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE' };
const NEW = { pin: '314159', words: `${'zoo '.repeat(11)}wrong`, tron: '' };

/** Starts the app. As in the real app, `finishReset` runs before anything else uses the database. */
async function start() {
  vi.resetModules();
  // Uses the secure storage of phones instead of the one for browsers. This has to be repeated at each start, because a
  // mocked module would keep the keys of the last start in memory.
  vi.doMock('@/platform/secureStorage', () => vi.importActual('../platform/secureStorage.ts'));
  const { DATABASE_FILES } = await import('@/config/databaseFiles');
  const { readDatabaseFiles } = await import('@/platform/database');
  await readDatabaseFiles(DATABASE_FILES, {
    read: async (path) => phone.records.get(path) ?? [],
    append: (path, text) => phone.write(() => phone.records.set(path, [...(phone.records.get(path) ?? []), text])),
    replace: (path, texts) => phone.write(() => phone.records.set(path, [...texts])),
    discard: async () => {},
    flush: async () => {},
  });
  const { SecretsController, tryToOpenStore } = await import('@/wallet/secretsController');
  const { findWalletWithoutSettings } = await import('@/wallet/findWallet');
  const { openAccountsStore } = await import('@/wallet/accountsStore');
  const { Contact, openContactsStore } = await import('@/wallet/contactsStore');
  const { statusStore } = await import('@/wallet/status/statusStore');
  const { hardResetWalletData, finishReset } = await import('./resetWallet');
  await findWalletWithoutSettings();
  await finishReset();
  const controller = new SecretsController();
  return {
    statusStore,
    tryToOpenStore,
    controller,
    hardResetWalletData,
    accounts: () =>
      openAccountsStore()
        .allObjects()
        .records.map(({ address }) => address),
    contacts: () => openContactsStore().contacts.records.map(({ name }) => name),
    /**
     * Stores data that a wallet collects while it is used. Called after an erasure, this simulates responses that
     * arrive late.
     */
    use() {
      const accounts = openAccountsStore();
      accounts.saveFreeze({ address: OLD.tron, energy: { amount: '1' } });
      accounts.saveVote({ id: OLD.tron, voteAddress: 'TAna', voteAmount: '1' });
      accounts.savePaymentHistory([
        { paymentId: '1', eventName: '', createdAt: '', updatedAt: '', partnerEndUserId: OLD.tron, timestamp: '' },
      ]);
      openContactsStore().save(new Contact('Ana', 'TAna', '@ana', 1));
    },
    async restore({ pin, words }: typeof OLD) {
      await controller.restoreDefaultAccounts(pin, words);
      statusStore.isActive = true;
    },
  };
}
type App = Awaited<ReturnType<typeof start>>;

const wholeWallet = async ({ restore, use }: App) => {
  await restore(OLD);
  use();
};
const secrets = () => phone.store('PeloraSecrets');

interface Flow {
  /** Prepares the phone before `run` starts. */
  before?: (app: App) => Promise<void>;
  run: (app: App) => Promise<unknown>;
  /** True if the old wallet may still exist after the interruption. */
  mayStay: boolean;
  /** True if the flow erases the old wallet, so that none of its data may be left afterwards. */
  forgets?: boolean;
}

const FLOWS: Record<string, Flow> = {
  'a set-up': {
    async run({ controller, statusStore }) {
      await controller.generate(OLD.pin, OLD.words);
      await controller.createDefaultAccounts(OLD.pin);
      statusStore.isActive = true;
    },
    mayStay: true,
  },
  'a restore that follows an interrupted restore with another mnemonic': {
    before: async ({ controller, use }) => {
      await controller.restoreDefaultAccounts(OLD.pin, OLD.words);
      use();
    },
    run: ({ restore }) => restore(NEW),
    mayStay: false,
  },
  'a restore on a new phone that has the data of an interrupted set-up, but not its keychain': {
    before: async ({ controller }) => {
      await controller.generate(OLD.pin, OLD.words);
      phone.store('keychain').clear();
    },
    run: ({ restore }) => restore(NEW),
    mayStay: false,
  },
  'a reset': {
    before: wholeWallet,
    run: ({ hardResetWalletData, use }) => hardResetWalletData(OLD.pin).then(use),
    mayStay: true,
    forgets: true,
  },
  'a restore with a new PIN after the keychain was lost': {
    before: async (app) => {
      await wholeWallet(app);
      phone.store('keychain').clear();
    },
    run: ({ restore }) => restore(NEW),
    mayStay: false,
  },
  'an unlock that encrypts the keys again with a slower key derivation': {
    before: async (app) => {
      await wholeWallet(app);
      const { readSecret, writeSecret } = await import('@/platform/secureStorage');
      for (const key of secrets().keys()) {
        await writeSecret(key, ((await readSecret(key)) ?? '').replace('"iterations":600000', '"iterations":200000'));
      }
    },
    run: ({ controller, tryToOpenStore }) => tryToOpenStore(OLD.pin).then(() => controller.create(OLD.pin, 26)),
    mayStay: true,
  },
};

async function prepare({ before }: Flow) {
  for (const store of phone.stores.values()) store.clear();
  phone.records.clear();
  phone.lastWrite = Number.POSITIVE_INFINITY;
  if (before) await before(await start());
  const app = await start();
  phone.writes = 0;
  return app;
}

test.each(Object.entries(FLOWS))(
  'if the app is killed after any write during %s, a later start finds a complete wallet or none',
  { timeout: 300_000 },
  async (_name, flow) => {
    await flow.run(await prepare(flow));
    const writes = phone.writes;
    expect(writes).toBeGreaterThan(5);

    for (let last = 0; last <= writes; last++) {
      const dying = await prepare(flow);
      phone.lastWrite = last;
      await flow.run(dying).catch(() => {});
      // The next start is interrupted, too, after up to three writes.
      phone.lastWrite = phone.writes + (last % 4);
      await start().catch(() => {});
      phone.lastWrite = Number.POSITIVE_INFINITY;

      const app = await start();
      const at = `after write ${last} of ${writes}`;
      const opens = (pin: string) => app.tryToOpenStore(pin).catch((error) => error.isLost === true && 'lost');
      if (app.statusStore.isActive) {
        const old = await opens(OLD.pin);
        const fresh = await opens(NEW.pin);
        if (old === 'lost') await app.restore(NEW);
        else expect([old, fresh].filter(Boolean), at).toHaveLength(1);
        if (old === true) {
          expect(flow.mayStay, at).toBe(true);
          expect(app.accounts(), at).toContain(OLD.tron);
          continue;
        }
      } else {
        if (flow.forgets) {
          const left = [...phone.stores.values(), phone.records].flatMap((store) => [...store.values()]).join();
          expect(left, at).not.toContain('Ana');
          expect(left, at).not.toContain(OLD.tron);
          expect(secrets().size, at).toBe(0);
        }
        await app.restore(NEW);
      }
      expect(await opens(NEW.pin), at).toBe(true);
      expect(app.accounts(), at).toHaveLength(3);
      expect(app.accounts(), at).not.toContain(OLD.tron);
      expect(app.contacts(), at).toEqual([]);
    }
  },
);
