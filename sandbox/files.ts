/** Serves the built wallet from memory, so that open pages keep working when a new build replaces the folder. */
import { readdirSync, readFileSync } from 'node:fs';
import { extname, join, relative, sep } from 'node:path';
import { brotliCompressSync, constants } from 'node:zlib';
import { sitesHost } from './sites/names.ts';
import { Reply } from './types.ts';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.txt': 'text/plain; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.gif': 'image/gif',
  '.ico': 'image/x-icon',
  '.ttf': 'font/ttf',
  '.woff2': 'font/woff2',
  '.map': 'application/json',
};

/**
 * Servers outside the sandbox that are listed in the wallet's settings. The wallet's page is allowed to load from them
 * (Content-Security-Policy).
 */
export interface Outside {
  /** Servers that the wallet sends requests to. */
  services?: string[];
  /** The page that shows web sites in frames, if another server than the sandbox serves it. */
  pageFrame?: string;
}

/**
 * Returns a URL pattern for all subdomains beside the frame page's own, such as "https://*.example.com". Sites on these
 * subdomains are shown in a frame directly, without the frame page around them.
 */
function besidesFrame(pageFrame: string) {
  const { protocol, host } = new URL(pageFrame);
  return `${protocol}//*${host.slice(host.indexOf('.'))}`;
}

/**
 * Content security policy of the wallet's page:
 * - Scripts: only the wallet's own files.
 * - Styles: also inline styles, because React Native writes them at run time.
 * - Pictures: from any HTTPS URL, because pictures of news and tokens can be anywhere. Without HTTPS, only from the
 *   servers in the settings.
 * - Frames: only from subdomains, on which the wallet's browser shows web sites. No page may show the wallet itself in
 *   a frame.
 */
const contentPolicy = ({ services = [], pageFrame }: Outside, home: string) =>
  [
    "default-src 'none'",
    "script-src 'self'",
    `connect-src ${["'self'", 'data:', 'blob:', ...services].join(' ')}`,
    "style-src 'self' 'unsafe-inline'",
    "font-src 'self' data:",
    `img-src ${["'self'", 'data:', 'blob:', 'https:', `*.${home}`, ...services].join(' ')}`,
    "media-src 'self' blob: https:",
    `frame-src ${pageFrame ? besidesFrame(pageFrame) : `*.${home}`}`,
    "manifest-src 'self'",
    "base-uri 'none'",
    "form-action 'none'",
    "frame-ancestors 'none'",
    "object-src 'none'",
  ].join('; ');

/** Files are compressed when they are requested. The best compression would take seconds, so a faster one is used. */
const QUICKLY = { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } };
const PACKED = /^(text|image\/svg)|json/;

/** Returns a function that compresses files. Each file is compressed once, when it is first requested. */
function packer() {
  const packed = new Map<unknown, Buffer>();
  return (file: Reply) => {
    const { status, body, headers } = file;
    if (!PACKED.test(headers['content-type'] ?? '')) return file;
    const small = packed.get(body) ?? brotliCompressSync(body as Buffer, QUICKLY);
    packed.set(body, small);
    return new Reply(status, small, { ...headers, 'content-encoding': 'br', vary: 'accept-encoding' });
  };
}

export function readFiles(folder: string, outside: Outside) {
  const files = new Map<string, Reply>();
  for (const entry of readdirSync(folder, { recursive: true, withFileTypes: true })) {
    if (!entry.isFile()) continue;
    const file = join(entry.parentPath, entry.name);
    const type = TYPES[extname(file)] ?? 'application/octet-stream';
    const path = `/${relative(folder, file).split(sep).join('/')}`;
    files.set(
      path,
      new Reply(200, readFileSync(file), {
        'content-type': type,
        // The name of a bundled file contains a hash of its content, so browsers may cache the file for ever.
        'cache-control': /[.-][0-9a-f]{32}\./.test(path) ? 'public, max-age=31536000, immutable' : 'no-cache',
        'x-content-type-options': 'nosniff',
      }),
    );
  }
  const pack = packer();
  return (path: string, host: string, encodings = '') => {
    // A path without a file extension is a screen of the app, and all screens are in index.html.
    const found = files.get(path) ?? (extname(path) ? undefined : files.get('/index.html'));
    const file = found && /\bbr\b/.test(encodings) ? pack(found) : found;
    if (!file?.headers['content-type']?.startsWith('text/html')) return file;
    const policy = {
      'content-security-policy': contentPolicy(outside, sitesHost(host)),
      'referrer-policy': 'no-referrer',
    };
    return new Reply(file.status, file.body, { ...file.headers, ...policy });
  };
}
