/**
 * The user's address book and the browser's favourites, kept outside the phone under the wallet's main TRON address, so
 * that a restored wallet gets them back. Contacts leave the phone encrypted, each on its own.
 */
import { openAccountsStore } from './accountsStore';
import { keyValueStorage } from './keyValueStorage';
import { walletSdk } from './sdk';

export interface RemoteContact {
  address: string;
  name: string;
  family: number;
}

interface UserConfigsRecord {
  mainAddress: string;
  language: { name: string; code: string };
  currency: { symbol: string; code: string };
  browserFavorites: unknown[];
  contacts: RemoteContact[];
}

/** Which contacts of which wallet were in the remote book when it was last read or written. */
interface KnownContacts {
  mainAddress: string;
  ids: string[];
}

const KNOWN_CONTACTS = '@Pelora:knownContacts';

const record: UserConfigsRecord = {
  mainAddress: '',
  language: { name: 'English', code: 'en' },
  currency: { symbol: 'USD', code: 'USD' },
  browserFavorites: [],
  contacts: [],
};

const idOf = ({ family, address }: RemoteContact) => `${family}-${address}`;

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

/** Fails when nobody can tell what is stored: what wasn't read must not be replaced. */
async function readStored(mainAddress: string): Promise<{ contacts?: string[]; browserFavorites?: unknown[] } | null> {
  const { result, configs } = JSON.parse((await walletSdk.loadConfigs(mainAddress)).message);
  return result ? (configs ?? {}) : null;
}

async function remember(contacts: RemoteContact[]) {
  record.contacts = contacts;
  const known: KnownContacts = { mainAddress: record.mainAddress, ids: contacts.map(idOf) };
  await keyValueStorage.setJSON(KNOWN_CONTACTS, known);
}

async function save(pin: string, contacts: RemoteContact[], browserFavorites: unknown[]) {
  const encrypted = await _encodeContacts(pin, contacts);
  await walletSdk.saveConfigs(pin, JSON.stringify({ ...record, browserFavorites, contacts: encrypted }));
  record.browserFavorites = browserFavorites;
  await remember(contacts);
}

/**
 * What the remote book holds, less what was known and is gone from the phone. Another phone, or a start without a
 * network, may have left contacts there that this phone never saw.
 */
async function unseenContacts(remote: RemoteContact[], contacts: readonly RemoteContact[]) {
  const known = await keyValueStorage.json<KnownContacts>(KNOWN_CONTACTS);
  const seen = new Set([...(known?.mainAddress === record.mainAddress ? known.ids : []), ...contacts.map(idOf)]);
  return remote.filter((contact) => !seen.has(idOf(contact)));
}

/** Each write reads first, so two at once would undo one another. */
let lastWrite: Promise<unknown> = Promise.resolve();

async function change(
  pin: string,
  next: (remote: RemoteContact[], favorites: unknown[]) => Promise<[RemoteContact[], unknown[]]>,
) {
  const write = lastWrite.then(async () => {
    record.mainAddress = openAccountsStore().mainAddress() ?? '';
    const stored = await readStored(record.mainAddress);
    const remote = await _decodeContacts(pin, stored?.contacts ?? []);
    await save(pin, ...(await next(remote, stored?.browserFavorites ?? [])));
  });
  lastWrite = write.catch(() => {});
  await write;
}

export const RemoteUserConfigs = {
  /** The record after loading; its lists are empty when they could not be read. */
  async init(pin: string, mainAddress: string): Promise<UserConfigsRecord | null> {
    try {
      record.mainAddress = mainAddress;
      await RemoteUserConfigs.listContacts(pin, mainAddress);
      await RemoteUserConfigs.loadFavorites(mainAddress);
      return record;
    } catch {
      return null;
    }
  },

  async listContacts(pin: string, mainAddress: string): Promise<RemoteContact[]> {
    try {
      const stored = await readStored(mainAddress);
      if (!stored) return [];
      const contacts = await _decodeContacts(pin, stored.contacts ?? []);
      await remember(contacts);
      return contacts;
    } catch {
      return [];
    }
  },

  async loadFavorites(mainAddress: string): Promise<unknown[]> {
    try {
      const stored = await readStored(mainAddress);
      if (stored) record.browserFavorites = stored.browserFavorites ?? [];
      return record.browserFavorites;
    } catch {
      return [];
    }
  },

  /** True when the remote book now holds these contacts. */
  async syncContacts(pin: string, contacts: readonly RemoteContact[]): Promise<boolean> {
    try {
      await change(pin, async (remote, favorites) => [
        [...contacts, ...(await unseenContacts(remote, contacts))],
        favorites,
      ]);
      return true;
    } catch {
      return false;
    }
  },

  async syncFavorites(pin: string, favorites: unknown[]): Promise<unknown[]> {
    try {
      await change(pin, async (remote) => [remote, favorites]);
      return record.browserFavorites;
    } catch {
      return [];
    }
  },

  _encodeContacts,
  _decodeContacts,
};
