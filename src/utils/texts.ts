/** Helpers for names, addresses and typed words. */

/** Returns the alias by which an account or contact is identified: "Ana Lima" becomes "@ana_lima". */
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

/** Counts the words of a mnemonic while the user types it. Words are separated by white space only. */
export const countWords = (text: string) => text.trim().split(/\s+/).length;

export const isHexString = (text: string) => /^[\da-f]+$/i.test(text);

/** Whether two ids or addresses are the same. Upper and lower case don't matter. */
export const validateId = (one: unknown, other: unknown) => String(one).toLowerCase() === String(other).toLowerCase();

/** Shortens a text, and marks the gap with "...". Aliases, which begin with "@", are never shortened. */
export function shortenString(text: string, length = 12, mode: 'start' | 'center' | 'end' = 'center'): string {
  if (text.length <= length || text.startsWith('@')) return text;
  if (mode === 'start') return `...${text.slice(-length)}`;
  if (mode === 'end') return `${text.slice(0, length)}...`;
  const half = Math.floor(length / 2);
  return `${text.slice(0, half)}...${text.slice(text.length - half)}`;
}

/** Shortens a token's name for use within a sentence, because anybody can give a token a very long name. */
export const shortName = (name: string) => shortenString(name, 20, 'end');

const BCH_PREFIX = 'bitcoincash:';

export const addBCHPrefix = (address: string) => (address.includes(BCH_PREFIX) ? address : BCH_PREFIX + address);

/** Returns the part after the first colon, or the whole text if it has no colon. */
export const removeBCHPrefix = (address: string) => address.split(':')[1] ?? address;

/** Whether a text is a URL with a host. The scheme may be missing, as in "//example.com". */
export const isUrl = (text: unknown): text is string =>
  typeof text === 'string' && /^(?:[a-z][\w+.-]*:)?\/\/(?:localhost(?::\d+)?$|\S+\.\S{2,})/i.test(text);

/** Whether a text contains a URL or a domain name, even in the middle of a sentence. */
export const isURL = (text: string) => /[-@:%.\w+~#=]{2,256}\.[a-z]{2,6}\b/.test(text);

export function isJsonString(text: string): boolean {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
}

/** Shortens a URL for display: removes "https://" and "www.", then cuts off the end if the URL is still too long. */
export function shortenUrl(url: string): string {
  const bare = url.replace(/^(?:https?:\/\/)?(?:www\.)?/i, '');
  return bare.length > 35 ? `${bare.slice(0, 28)}...` : bare;
}

/**
 * Completes a URL that somebody typed: removes spaces, and adds "https://www." if the URL doesn't begin with "http".
 */
export function parseUrl(text: string): string {
  const bare = text.replace(/\s/g, '');
  return bare.startsWith('http') ? bare : `https://www.${bare}`;
}

const withScheme = (address: string) => (address.startsWith('www.') ? `http://${address}` : address);

/**
 * Turns every URL in a text into an HTML link. Nothing is escaped, so only show the result in a view that runs no
 * scripts.
 */
export const urlify = (text: unknown): string | null =>
  typeof text === 'string'
    ? text.replace(
        /(?:https?:\/\/|www\.)[^\s^)]+/g,
        (address) => `<a href="${withScheme(address)}" target="_blank">${address}</a>`,
      )
    : null;
