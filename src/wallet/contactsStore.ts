/** The address book: names for other people's addresses, per chain. */
import type { CoinId } from '@wallet-sdk/coins';
import { logError } from '@/config/logging';
import type { Collection, DatabaseDescriptor, Migration, Records, RecordType } from '@/platform/database';
import { only, openDatabase } from '@/platform/database';
import { formatAlias } from '@/utils/texts';
import { RecordStore } from './recordStore';
import { type RemoteContact, RemoteUserConfigs } from './remoteUserConfigs';

const contactFields = { address: 'text', name: 'text', alias: 'text', family: only<CoinId>()('int') } as const;

const Schemas = [
  { name: 'Contact', primaryKey: 'address', fields: contactFields },
  { name: 'Contact2', primaryKey: 'id', fields: { id: 'text', ...contactFields } },
] as const satisfies readonly RecordType[];

interface ContactsSchema extends Records<typeof Schemas> {}
/** A stored contact. Its id is the family (the coin's numeric id) and the address, joined by a hyphen. */
export type Contact2 = ContactsSchema['Contact2'];

export const contactsDatabase = {
  Schemas,
  SchemaRef: 'Contact2',
  path: 'Realm.contacts',
  schemaVersion: 101,
} satisfies DatabaseDescriptor<typeof Schemas>;

const migrateContactsToContacs2: Migration<ContactsSchema> = (before, after) => {
  for (const { address, name, alias, family } of before.objects('Contact')) {
    after.save('Contact2', new Contact(name, address, alias, family));
  }
};

/** A new contact, with an id made from its coin and address. */
export class Contact implements Contact2 {
  readonly id: string;

  constructor(
    readonly name: string,
    readonly address: string,
    readonly alias: string,
    readonly family: CoinId,
  ) {
    this.id = `${family}-${address}`;
  }
}

const LONGEST_ALIAS = 32;

/** @public */
export class ContactsStore extends RecordStore<ContactsSchema, 'Contact2'> {
  get contacts() {
    return this.findAll();
  }

  isAddressUnique(address: string, family: CoinId) {
    return Boolean(address) && !this.findByAddressAndFamily(address, family);
  }

  isAliasUnique(alias: string, contacts: Collection<Contact2> = this.contacts) {
    if (!alias) return false;
    if (contacts.length === 0) return true;
    return (
      alias.length <= LONGEST_ALIAS &&
      contacts.filtered('alias == $0 OR name ==[c] $0', alias.toLowerCase()).length === 0
    );
  }

  isAliasUniqueByFamily(alias: string, family: number | string) {
    return this.isAliasUnique(alias, this.findBy('family == $0', Number(family) as CoinId));
  }

  getAlias(address: string, family: CoinId): string | null {
    return this.findByAddressAndFamily(address, family)?.alias ?? null;
  }

  async updateAlias(address: string, family: CoinId, name: string, alias: string) {
    const contact = this.findByAddressAndFamily(address, family);
    if (!contact) throw new Error(`There is no contact ${address} of the family ${family}`);
    await RemoteUserConfigs.markAsChanged(contact);
    this.write(() => this.db.update(contact, { alias, name }));
  }

  override async deleteByAddressAndFamily(address: string, family: CoinId) {
    await RemoteUserConfigs.markAsChanged({ address, family });
    await super.deleteByAddressAndFamily(address, family);
  }

  /** Saves the contacts that were read from the user's remote configuration. */
  initContacts(contacts: readonly RemoteContact[]) {
    for (const { address, name, family } of contacts) {
      this.save(new Contact(name, address, formatAlias(String(name).trim()) ?? '', family));
    }
  }

  /**
   * Copies the address book to the user's remote configuration. Then adds to the address book the contacts that only
   * the remote configuration has. Resolves with false if that fails, and never throws.
   */
  async syncContacts(pin: string): Promise<boolean> {
    const contacts = this.contacts.records.map(({ address, name, family }) => ({ address, name, family }));
    try {
      if (!(await RemoteUserConfigs.syncContacts(pin, contacts))) {
        throw new Error('The remote address book could not be written');
      }
      // If a contact was sent but isn't in the address book any more, the user has deleted it during the request. So
      // this contact isn't added again.
      const sent = new Set(contacts.map(({ address, family }) => `${family}-${address}`));
      this.initContacts(
        RemoteUserConfigs.contacts.filter(
          ({ address, family }) => !sent.has(`${family}-${address}`) && this.isAddressUnique(address, family),
        ),
      );
      return true;
    } catch (error) {
      logError('zel_sync_contacts_error', error);
      return false;
    }
  }
}

export const openContactsStore = () =>
  new ContactsStore(openDatabase(contactsDatabase, migrateContactsToContacs2), contactsDatabase.SchemaRef);
