import { AccountHelpers } from './accountHelpers';
import { Contact, type Contact2, openContactsStore } from './contactsStore';
import { RemoteUserConfigs } from './remoteUserConfigs';

/** What a form for contacts answers. */
export type ContactDraft = Omit<Contact2, 'id'>;

/** Gives an address a name in the address book, in place of the one that it had. Copying the book is the caller's. */
export async function saveContact({ name, address, alias, family }: ContactDraft) {
  const formatted = AccountHelpers.formatAddress(address, family);
  if (!formatted) throw new Error(`${address} is no address`);
  const contact = new Contact(name, formatted, alias, family);
  await RemoteUserConfigs.noteChange(contact);
  openContactsStore().save(contact);
}
