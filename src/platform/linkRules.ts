/** Decides which links may be opened outside the wallet, and which lead into it. The same on phones and in browsers. */
import { WEB_DOMAIN } from '@/config/links';

/** Schemes of web pages, e-mail, the two app stores and the companion app. */
const OUTSIDE_SCHEMES = ['https:', 'http:', 'mailto:', 'market:', 'itms-apps:', 'rux:'];

export function assertOutsideLink(url: string) {
  const { protocol } = new URL(url);
  if (!OUTSIDE_SCHEMES.includes(protocol)) throw new Error(`Links of the kind ${protocol} are not opened`);
}

/**
 * Whether a link leads to the wallet's own domain. Parses the link as browsers do, since
 * "https://evil.test\.pelora.example" leads to evil.test.
 */
function isOwn(link: string) {
  try {
    const { protocol, hostname } = new URL(link);
    return protocol === 'https:' && `.${hostname}`.endsWith(`.${WEB_DOMAIN}`);
  } catch {
    return false;
  }
}

/**
 * Returns a link to the wallet as an `https://` link on its domain, and null for any other link. Links that begin with
 * `pelora:` are converted. Subdomains count as the wallet's domain, at any port.
 */
export function ownLink(url: string | null): string | null {
  const link = url?.replace(/^pelora:\/+/i, `https://${WEB_DOMAIN}/`) ?? '';
  return isOwn(link) ? link : null;
}

/**
 * Returns a link to a page of the wallet's own domain, which phones open in the app if it is installed. Throws for any
 * other address.
 */
export async function buildLink(url: string): Promise<string> {
  const link = ownLink(url.replace(/\/$/, ''));
  if (!link) throw new Error(`Error when try to create a dynamic link with URL ${url}`);
  return link;
}
