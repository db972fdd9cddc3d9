/**
 * The user's address book and the browser's favourites, kept outside the phone under the wallet's main TRON address, so
 * that a restored wallet gets them back. Contacts leave the phone encrypted, each on its own.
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

/** Contacts of a wallet that were changed or deleted on this phone, and that its remote book may still hold as they were. */
interface UnsentContacts {
  mainAddress: string;
  ids: string[];
}

/** Named when deletions were all that it held. */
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

/** Fails when nobody can tell what is stored: what wasn't read must not be replaced. */
async function readStored(mainAddress: string): Promise<StoredConfigs | null> {
  const { result, configs } = JSON.parse((await walletSdk.loadConfigs(mainAddress)).message);
  return result ? (configs ?? {}) : null;
}

async function save(pin: string, contacts: RemoteContact[], browserFavorites: unknown[]) {
  const encrypted = await _encodeContacts(pin, contacts);
  await walletSdk.saveConfigs(pin, JSON.stringify({ ...record, browserFavorites, contacts: encrypted }));
  Object.assign(record, { browserFavorites, contacts });
}

async function takeContacts(pin: string, reading: ReturnType<typeof readStored>): Promise<RemoteContact[]> {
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

async function takeFavorites(reading: ReturnType<typeof readStored>): Promise<unknown[]> {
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

/** One after the other: two at once would undo one another. */
let lastNote: Promise<unknown> = Promise.resolve();

async function changeUnsentIds(next: (ids: string[]) => string[]) {
  const note = lastNote.then(async () => {
    const ids = next(await unsentIds());
    await keyValueStorage.setJSON(UNSENT_CONTACTS, { mainAddress: mainAddressNow(), ids } satisfies UnsentContacts);
  });
  lastNote = note.catch(() => {});
  await note;
}

/** Each write reads first, so two at once would undo one another. */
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
  /** The remote book as it was last read or written. */
  get contacts(): readonly RemoteContact[] {
    return record.contacts;
  },

  /** The record after loading; its lists are empty when they could not be read. */
  async init(pin: string, mainAddress: string): Promise<UserConfigsRecord | null> {
    try {
      record.mainAddress = mainAddress;
      const reading = readStored(mainAddress);
      await Promise.all([takeContacts(pin, reading), takeFavorites(reading)]);
      return record;
    } catch {
      return null;
    }
  },

  listContacts: (pin: string, mainAddress: string) => takeContacts(pin, readStored(mainAddress)),
  loadFavorites: (mainAddress: string) => takeFavorites(readStored(mainAddress)),

  /**
   * To be called before a contact is named, renamed or deleted: what the remote book holds of it counts no more, until the
   * next write gets there.
   */
  async noteChange(contact: Pick<RemoteContact, 'address' | 'family'>) {
    await changeUnsentIds((ids) => [...new Set([...ids, idOf(contact)])]);
  },

  /** Whether something was changed here that the remote book doesn't know. */
  hasUnsentContacts: async () => (await unsentIds()).length > 0,

  /**
   * True when the remote book now holds these contacts. Others stay there unless they were changed here: another phone,
   * or a start without a network, may have left contacts that this phone never saw.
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
