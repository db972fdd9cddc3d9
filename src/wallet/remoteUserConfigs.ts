/**
 * A copy of the address book and of the browser's favourites on a server, so that a restored wallet gets them back. The
 * copy is stored under the wallet's main TRON address. Each contact is encrypted separately before it leaves the phone.
 */
import type { CoinId } from '@wallet-sdk/coins';
import { openAccountsStore } from './accountsStore';
import { keyValueStorage } from './keyValueStorage';
import { walletSdk } from './sdk';

export interface RemoteContact {
  address: string;
  name: string;
  family: CoinId;
}

interface UserConfigsRecord {
  mainAddress: string;
  language: { name: string; code: string };
  currency: { symbol: string; code: string };
  browserFavorites: unknown[];
  contacts: RemoteContact[];
}

/** Ids of the contacts that were changed or deleted on this phone, but not yet in the remote address book. */
interface UnsentContacts {
  mainAddress: string;
  ids: string[];
}

/**
 * Storage key of the `UnsentContacts`. Contains the word "deleted" because earlier versions stored only deletions in
 * this entry.
 */
const UNSENT_CONTACTS = '@Pelora:deletedContacts';

const record: UserConfigsRecord = {
  mainAddress: '',
  language: { name: 'English', code: 'en' },
  currency: { symbol: 'USD', code: 'USD' },
  browserFavorites: [],
  contacts: [],
};

const idOf = ({ family, address }: Pick<RemoteContact, 'address' | 'family'>) => `${family}-${address}`;

async function _encodeContacts(pin: string, contacts: readonly RemoteContact[]) {
  const texts: string[] = [];
  for (const contact of contacts) texts.push((await walletSdk.encryptInfo(pin, JSON.stringify(contact))).message);
  return texts;
}

async function _decodeContacts(pin: string, texts: readonly string[]) {
  const contacts: RemoteContact[] = [];
  for (const text of texts) contacts.push(JSON.parse((await walletSdk.decryptInfo(pin, text)).message));
  return contacts;
}

interface StoredConfigs {
  contacts?: string[];
  browserFavorites?: unknown[];
}

/**
 * Reads the remote configuration. Resolves with null if there is none. Throws if the request fails, so that a
 * configuration that couldn't be read isn't overwritten.
 */
async function readStored(mainAddress: string): Promise<StoredConfigs | null> {
  const { result, configs } = JSON.parse((await walletSdk.loadConfigs(mainAddress)).message);
  return result ? (configs ?? {}) : null;
}

async function save(pin: string, contacts: RemoteContact[], browserFavorites: unknown[]) {
  const encrypted = await _encodeContacts(pin, contacts);
  await walletSdk.saveConfigs(pin, JSON.stringify({ ...record, browserFavorites, contacts: encrypted }));
  Object.assign(record, { browserFavorites, contacts });
}

async function readContacts(pin: string, reading: ReturnType<typeof readStored>): Promise<RemoteContact[]> {
  try {
    const stored = await reading;
    if (!stored) return [];
    const unsent = await unsentIds();
    const contacts = await _decodeContacts(pin, stored.contacts ?? []);
    record.contacts = contacts.filter((contact) => !unsent.includes(idOf(contact)));
    return record.contacts;
  } catch {
    return [];
  }
}

async function readFavorites(reading: ReturnType<typeof readStored>): Promise<unknown[]> {
  try {
    const stored = await reading;
    if (stored) record.browserFavorites = stored.browserFavorites ?? [];
    return record.browserFavorites;
  } catch {
    return [];
  }
}

const mainAddressNow = () => openAccountsStore().mainAddress() ?? '';

async function unsentIds(): Promise<string[]> {
  const unsent = await keyValueStorage.json<UnsentContacts>(UNSENT_CONTACTS);
  return unsent?.mainAddress === mainAddressNow() ? unsent.ids : [];
}

/**
 * Resolves when the latest change of the unsent contact ids is stored. The changes run one after another. Each reads
 * the ids, changes them and stores them again, so two at the same time would overwrite each other.
 */
let lastNote: Promise<unknown> = Promise.resolve();

async function changeUnsentIds(next: (ids: string[]) => string[]) {
  const note = lastNote.then(async () => {
    const ids = next(await unsentIds());
    await keyValueStorage.setJSON(UNSENT_CONTACTS, { mainAddress: mainAddressNow(), ids } satisfies UnsentContacts);
  });
  lastNote = note.catch(() => {});
  await note;
}

/**
 * Resolves when the latest write to the remote configuration has ended. The writes run one after another. Each reads
 * the configuration, changes it and sends it back, so two at the same time would overwrite each other.
 */
let lastWrite: Promise<unknown> = Promise.resolve();

async function change(
  pin: string,
  next: (remote: RemoteContact[], favorites: unknown[]) => [RemoteContact[], unknown[]],
) {
  const write = lastWrite.then(async () => {
    record.mainAddress = mainAddressNow();
    const stored = await readStored(record.mainAddress);
    const remote = await _decodeContacts(pin, stored?.contacts ?? []);
    await save(pin, ...next(remote, stored?.browserFavorites ?? []));
  });
  lastWrite = write.catch(() => {});
  await write;
}

export const RemoteUserConfigs = {
  /** The contacts of the remote address book, as they were when it was last read or written. */
  get contacts(): readonly RemoteContact[] {
    return record.contacts;
  },

  /**
   * Reads the remote configuration and returns it. If the request fails, returns the contacts and favourites that were
   * known before.
   */
  async init(pin: string, mainAddress: string): Promise<UserConfigsRecord | null> {
    try {
      record.mainAddress = mainAddress;
      const reading = readStored(mainAddress);
      await Promise.all([readContacts(pin, reading), readFavorites(reading)]);
      return record;
    } catch {
      return null;
    }
  },

  listContacts: (pin: string, mainAddress: string) => readContacts(pin, readStored(mainAddress)),
  loadFavorites: (mainAddress: string) => readFavorites(readStored(mainAddress)),

  /**
   * Marks a contact as changed. Must be called before a contact is added, renamed or deleted. Until the next successful
   * `syncContacts`, the remote version of this contact is ignored.
   */
  async markAsChanged(contact: Pick<RemoteContact, 'address' | 'family'>) {
    await changeUnsentIds((ids) => [...new Set([...ids, idOf(contact)])]);
  },

  /** Whether this phone has changes that the remote address book doesn't have yet. */
  hasUnsentContacts: async () => (await unsentIds()).length > 0,

  /**
   * Writes these contacts to the remote address book, and resolves with whether that worked. Deletes only those other
   * contacts that were deleted on this phone. All others stay: another phone may have added them, or this phone may
   * never have read them because it was offline at the start.
   */
  async syncContacts(pin: string, contacts: readonly RemoteContact[]): Promise<boolean> {
    try {
      const unsent = await unsentIds();
      const replaced = new Set([...unsent, ...contacts.map(idOf)]);
      await change(pin, (remote, favorites) => [
        [...contacts, ...remote.filter((contact) => !replaced.has(idOf(contact)))],
        favorites,
      ]);
      await changeUnsentIds((ids) => ids.filter((id) => !unsent.includes(id)));
      return true;
    } catch {
      return false;
    }
  },

  async syncFavorites(pin: string, favorites: unknown[]): Promise<unknown[]> {
    try {
      await change(pin, (remote) => [remote, favorites]);
      return record.browserFavorites;
    } catch {
      return [];
    }
  },

  _encodeContacts,
  _decodeContacts,
};
