/** Recognises the URLs that the wallet's browser can open. */

const LOCALHOST = /^localhost(:\d+)?([/?#]\S*)?$/i;
const NAMED_HOST = /^[^\s.]+\.\S{2,}$/;

/** Adds HTTPS to a URL that begins with "//". */
export const withScheme = (url: string) => (url.startsWith('//') ? `https:${url}` : url);

/** Parses a URL. Returns null if the text isn't a complete URL. A URL that begins with "//" is read as HTTPS. */
export function toURL(text: string): URL | null {
  try {
    return new URL(withScheme(text));
  } catch {
    return null;
  }
}

export const isSameUrl = (one: string, other: string) => toURL(one)?.href === toURL(other)?.href;

/**
 * Whether a text is the URL of a web page: with HTTP or HTTPS, or without a scheme but beginning with "//". A URL that
 * can't be parsed, for example because its port isn't a number, can't be opened either.
 */
export function isUrl(value: unknown): value is string {
  const rest = typeof value === 'string' && /^(?:https?:)?\/\/(\S+)$/i.exec(value)?.[1];
  return Boolean(rest && (LOCALHOST.test(rest) || NAMED_HOST.test(rest)) && toURL(value as string));
}
