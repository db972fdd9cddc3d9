/** Serves the built wallet from memory, so that a build that replaces the folder disturbs no open page. */
import { readdirSync, readFileSync } from 'node:fs';
import { extname, join, relative, sep } from 'node:path';
import { brotliCompressSync, constants } from 'node:zlib';
import { homeOf } from './sites/names.ts';
import { Reply } from './types.ts';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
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

/** What the settings add to what the sandbox itself answers. */
export interface Outside {
  /** Servers that the wallet asks. */
  services?: string[];
  /** The page that shows sites in frames, where that isn't the sandbox's own. */
  pageFrame?: string;
}

/** That page's neighbours, which stand in frames as they are. */
function besidesFrame(pageFrame: string) {
  const { protocol, host } = new URL(pageFrame);
  return `${protocol}//*${host.slice(host.indexOf('.'))}`;
}

/**
 * Only the wallet's own files run as scripts; SQLite is WebAssembly in a worker. Styles are written by React Native at
 * run time. Pictures of news and tokens come from anywhere, but without HTTPS from the settings' servers alone. The
 * wallet's browser shows pages under names beside the wallet's own, one of which shows all others: the wallet itself is
 * in no frame.
 */
const contentPolicy = ({ services = [], pageFrame }: Outside, home: string) =>
  [
    "default-src 'none'",
    "script-src 'self' 'wasm-unsafe-eval'",
    "worker-src 'self' blob:",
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

/** For answers of the moment: the best quality would take seconds. */
const QUICKLY = { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } };
const PACKED = /^(text|image\/svg)|json|wasm/;

/** Once for each file, when it is first asked for. */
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
        // Names of bundled files carry a hash of what they hold.
        'cache-control': /[.-][0-9a-f]{32}\./.test(path) ? 'public, max-age=31536000, immutable' : 'no-cache',
        'x-content-type-options': 'nosniff',
      }),
    );
  }
  const pack = packer();
  return (path: string, host: string, encodings = '') => {
    // A path without a file name is a place inside the app.
    const found = files.get(path) ?? (extname(path) ? undefined : files.get('/index.html'));
    const file = found && /\bbr\b/.test(encodings) ? pack(found) : found;
    if (!file?.headers['content-type']?.startsWith('text/html')) return file;
    const policy = {
      'content-security-policy': contentPolicy(outside, homeOf(host)),
      'referrer-policy': 'no-referrer',
    };
    return new Reply(file.status, file.body, { ...file.headers, ...policy });
  };
}
