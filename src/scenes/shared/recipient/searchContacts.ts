interface Named {
  name: string;
  alias: string;
}

/** Returns the contacts whose name or alias contains the text. Ignores case. */
export function searchContacts<Contact extends Named>(contacts: readonly Contact[], text: string): Contact[] {
  const part = text.trim().toLowerCase();
  return contacts.filter(({ name, alias }) => [name, alias].some((called) => called.toLowerCase().includes(part)));
}
