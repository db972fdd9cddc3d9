/** Which links leave the wallet and which come into it, the same on every target. */
import { WEB_DOMAIN } from '@/config/links';

/** Web pages, mail, the two stores and the companion app. */
const OUTSIDE_SCHEMES = ['https:', 'http:', 'mailto:', 'market:', 'itms-apps:', 'rux:'];

export function assertOutsideLink(url: string) {
  const { protocol } = new URL(url);
  if (!OUTSIDE_SCHEMES.includes(protocol)) throw new Error(`Links of the kind ${protocol} are not opened`);
}

/** As whoever opens the link reads it: "https://evil.test\.pelora.example" leads to evil.test. */
function isOwn(link: string) {
  try {
    const { protocol, hostname } = new URL(link);
    return protocol === 'https:' && `.${hostname}`.endsWith(`.${WEB_DOMAIN}`);
  } catch {
    return false;
  }
}

/**
 * `https://` with the wallet's domain for a link in either of its two forms, null for anything else. The domain's own
 * sub-domains, at whatever port, count as well.
 */
export function ownLink(url: string | null): string | null {
  const link = url?.replace(/^pelora:\/+/i, `https://${WEB_DOMAIN}/`) ?? '';
  return isOwn(link) ? link : null;
}

/** A link to a page of the wallet's own, which leads into the app where that is installed. */
export async function buildLink(url: string): Promise<string> {
  const link = ownLink(url.replace(/\/$/, ''));
  if (!link) throw new Error(`Error when try to create a dynamic link with URL ${url}`);
  return link;
}
