/** Which links leave the wallet and which come into it, the same on every target. */
import { WEB_DOMAIN } from '@/config/links';

/** Web pages, mail, the two stores and the companion app. */
const OUTSIDE_SCHEMES = ['https:', 'http:', 'mailto:', 'market:', 'itms-apps:', 'rux:'];

export function assertOutsideLink(url: string) {
  const { protocol } = new URL(url);
  if (!OUTSIDE_SCHEMES.includes(protocol)) throw new Error(`Links of the kind ${protocol} are not opened`);
}

/** `https://` with the wallet's domain for a link in either of its two forms, null for anything else. */
export function ownLink(url: string | null): string | null {
  const [, scheme, rest = ''] = url?.match(/^(pelora|https):\/\/(.*)$/i) ?? [];
  if (scheme?.toLowerCase() === 'pelora') return `https://${WEB_DOMAIN}/${rest.replace(/^\/+/, '')}`;
  return rest.split(/[/?#]/)[0]?.toLowerCase() === WEB_DOMAIN ? url : null;
}
