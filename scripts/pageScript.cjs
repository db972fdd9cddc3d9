/**
 * Bundles the scripts that connect web pages with the wallet. For the phone apps, the bundle is written to a module
 * whenever Metro starts. The sandbox adds the bundle to the web pages that it serves.
 */
const { existsSync, readdirSync, readFileSync, renameSync, statSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { buildSync } = require('esbuild');

const root = join(__dirname, '..');
const sources = join(root, 'corvane-browser/page');
const written = join(root, 'src/platform/pageView/pageScript.js');

/**
 * Source files by the name under which the app imports their bundle: `pageScript` is for a web page, `frameScript` for
 * the frames inside a page.
 */
const SCRIPTS = { pageScript: 'index.ts', frameScript: 'within.ts' };

const options = {
  bundle: true,
  minify: true,
  write: false,
  format: 'iife',
  platform: 'browser',
  target: 'es2020',
  // Forces the ES module build of tronweb. The scripts load it with `require`, so that it runs only when it is first
  // used, and esbuild would then pick the build that includes libraries for Node.
  alias: { tronweb: join(root, 'node_modules/tronweb/lib/esm/index.js') },
  // Libraries made for Node use these names, which browsers don't have.
  define: { global: 'globalThis', 'process.env.NODE_ENV': '"production"' },
  // The app holds the bundle as a string. A single character outside ASCII would double the memory that the string
  // takes.
  charset: 'ascii',
};

const BEFORE = 'export const pageScript = ';
const changedAt = (path) => statSync(path).mtimeMs;

/** Writes the module with the bundled scripts, unless nothing changed since the last time. */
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
  // Writes to a temporary file and renames it, because two Metro processes may start at the same time.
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
