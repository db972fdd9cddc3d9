/** Small rules for names, addresses and typed words. */

/** The form of a name that identifies an account or contact: "Ana Lima" is "@ana_lima". */
export function formatAlias(name: string | null | undefined): string | null {
  if (!name) return null;
  return (name.startsWith('@') ? '' : '@') + name.trim().toLowerCase().replaceAll(' ', '_');
}

export const capitalizeFirstLetter = (text: string) => text.charAt(0).toUpperCase() + text.slice(1).toLowerCase();

export function middleEllipsizeMode(text: string, length = 10): string {
  if (text.length < length) return text;
  const half = Math.trunc(length / 2);
  return `${text.slice(0, half)}...${text.slice(text.length - half)}`;
}

/** Words of a mnemonic as it is typed; only blanks separate them. */
export const countWords = (text: string) => text.trim().split(/\s+/).length;

export const isHexString = (text: string) => /^[\da-f]+$/i.test(text);

/** Ids and addresses are the same whatever their letter case. */
export const validateId = (one: unknown, other: unknown) => String(one).toLowerCase() === String(other).toLowerCase();

/** Aliases stay whole. */
export function shortenString(text: string, length = 12, mode: 'start' | 'center' | 'end' = 'center'): string {
  if (text.length <= length || text.startsWith('@')) return text;
  if (mode === 'start') return `...${text.slice(-length)}`;
  if (mode === 'end') return `${text.slice(0, length)}...`;
  const half = Math.floor(length / 2);
  return `${text.slice(0, half)}...${text.slice(text.length - half)}`;
}

/** What somebody else has called a token, within a sentence. */
export const shortName = (name: string) => shortenString(name, 20, 'end');

const BCH_PREFIX = 'bitcoincash:';

export const addBCHPrefix = (address: string) => (address.includes(BCH_PREFIX) ? address : BCH_PREFIX + address);

/** What stands behind the first colon, when there is one. */
export const removeBCHPrefix = (address: string) => address.split(':')[1] ?? address;

/** Whether a text has the form of an address on a host; the scheme may be missing. */
export const isUrl = (text: unknown): text is string =>
  typeof text === 'string' && /^(?:[a-z][\w+.-]*:)?\/\/(?:localhost(?::\d+)?$|\S+\.\S{2,})/i.test(text);

/** Whether a text holds something like the address of a web page, be it somewhere in a sentence. */
export const isURL = (text: string) => /[-@:%.\w+~#=]{2,256}\.[a-z]{2,6}\b/.test(text);

export function isJsonString(text: string): boolean {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
}

/** A web address as short as it can be shown. */
export function shortenUrl(url: string): string {
  const bare = url.replace(/^(?:https?:\/\/)?(?:www\.)?/i, '');
  return bare.length > 35 ? `${bare.slice(0, 28)}...` : bare;
}

/** A web address as somebody typed it, made whole. */
export function parseUrl(text: string): string {
  const bare = text.replace(/\s/g, '');
  return bare.startsWith('http') ? bare : `https://www.${bare}`;
}

const withScheme = (address: string) => (address.startsWith('www.') ? `http://${address}` : address);

/** Makes an HTML link of every web address in a text. Nothing is escaped: the answer is for a view that runs nothing. */
export const urlify = (text: unknown): string | null =>
  typeof text === 'string'
    ? text.replace(
        /(?:https?:\/\/|www\.)[^\s^)]+/g,
        (address) => `<a href="${withScheme(address)}" target="_blank">${address}</a>`,
      )
    : null;
