import { AccountHelpers } from './accountHelpers';
import { Contact, type Contact2, openContactsStore } from './contactsStore';
import { RemoteUserConfigs } from './remoteUserConfigs';

/** A contact as the user entered it in a form. */
export type ContactDraft = Omit<Contact2, 'id'>;

/**
 * Saves a contact in the address book, in place of an earlier one with the same address. The caller has to copy the
 * address book to the remote configuration afterwards (`syncContacts`).
 */
export async function saveContact({ name, address, alias, family }: ContactDraft) {
  const formatted = AccountHelpers.formatAddress(address, family);
  if (!formatted) throw new Error(`${address} is no address`);
  const contact = new Contact(name, formatted, alias, family);
  await RemoteUserConfigs.markAsChanged(contact);
  openContactsStore().save(contact);
}
