/**
 * The wallet scripts of web pages, in one text. Phones carry it as a module of the app, written whenever Metro starts;
 * the sandbox puts it into the pages that it serves.
 */
const { existsSync, readdirSync, readFileSync, renameSync, statSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { buildSync } = require('esbuild');

const root = join(__dirname, '..');
const sources = join(root, 'corvane-browser/page');
const written = join(root, 'src/platform/pageView/pageScript.js');

/** By the names under which the app finds them: of the page itself, and of the frames within it. */
const SCRIPTS = { pageScript: 'index.ts', frameScript: 'within.ts' };

const options = {
  bundle: true,
  minify: true,
  write: false,
  format: 'iife',
  platform: 'browser',
  target: 'es2020',
  // Asked for with `require`, so that it runs at its first use, it would come with its libraries for Node.
  alias: { tronweb: join(root, 'node_modules/tronweb/lib/esm/index.js') },
  // Pages know no such names; libraries made for Node ask for them.
  define: { global: 'globalThis', 'process.env.NODE_ENV': '"production"' },
  // Read in a text of the app, where other letters take twice the room.
  charset: 'ascii',
};

const BEFORE = 'export const pageScript = ';
const changedAt = (path) => statSync(path).mtimeMs;

/** Unless nothing has changed since the last time. */
function writePageScript() {
  const inputs = [
    __filename,
    join(root, 'package-lock.json'),
    ...readdirSync(sources).map((name) => join(sources, name)),
  ];
  if (existsSync(written) && changedAt(written) > Math.max(...inputs.map(changedAt))) return;
  const lines = Object.entries(SCRIPTS).map(([name, file]) => {
    const [{ text }] = buildSync({ ...options, entryPoints: [join(sources, file)] }).outputFiles;
    return `export const ${name} = ${JSON.stringify(text)};\n`;
  });
  // Two Metros may start at once.
  const fresh = `${written}.${process.pid}`;
  writeFileSync(fresh, lines.join(''));
  renameSync(fresh, written);
}

function readPageScript() {
  writePageScript();
  const [line] = readFileSync(written, 'utf8').split('\n');
  return JSON.parse(line.slice(BEFORE.length, -1));
}

module.exports = { readPageScript, writePageScript };
