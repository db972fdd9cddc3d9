/**
 * Decides which links may be opened outside the wallet, and which ones the wallet opens itself. The rules are the same
 * on phones and in browsers.
 */
import { WEB_DOMAIN } from '@/config/links';

/** URL schemes of web pages, e-mail, the two app stores, and the companion app (`rux:`). */
const OUTSIDE_SCHEMES = ['https:', 'http:', 'mailto:', 'market:', 'itms-apps:', 'rux:'];

export function assertOutsideLink(url: string) {
  const { protocol } = new URL(url);
  if (!OUTSIDE_SCHEMES.includes(protocol)) throw new Error(`Links of the kind ${protocol} are not opened`);
}

/**
 * Whether a link leads to the wallet's own domain. Parses the link with `URL`, exactly as browsers do. A simple
 * comparison of strings could be deceived: "https://evil.test\.pelora.example" leads to evil.test.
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
 * Returns the link if it leads to the wallet's own domain or one of its subdomains over HTTPS, otherwise null. Links
 * that begin with `pelora:` are converted to `https://` links.
 */
export function ownLink(url: string | null): string | null {
  const link = url?.replace(/^pelora:\/+/i, `https://${WEB_DOMAIN}/`) ?? '';
  return isOwn(link) ? link : null;
}

/**
 * Returns a link to a page on the wallet's own domain. Phones open such a link in the wallet if it is installed. Throws
 * for URLs on other domains.
 */
export async function buildLink(url: string): Promise<string> {
  const link = ownLink(url.replace(/\/$/, ''));
  if (!link) throw new Error(`Error when try to create a dynamic link with URL ${url}`);
  return link;
}
