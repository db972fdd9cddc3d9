interface Named {
  name: string;
  alias: string;
}

/** Those whose name or alias holds the text, in any letter case. */
export function searchContacts<Contact extends Named>(contacts: readonly Contact[], text: string): Contact[] {
  const part = text.trim().toLowerCase();
  return contacts.filter(({ name, alias }) => [name, alias].some((called) => called.toLowerCase().includes(part)));
}
