/** Brings a fresh clone to where the other scripts can start. */
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { Problem } from './problem.mjs';

const at = (path) => fileURLToPath(new URL(`../${path}`, import.meta.url));
const readPackages = (path) => JSON.parse(readFileSync(at(path), 'utf8')).packages;

/** npm notes what it installed in a lock file of its own. */
function isInstalled() {
  if (!existsSync(at('node_modules/.package-lock.json'))) return false;
  const installed = readPackages('node_modules/.package-lock.json');
  return Object.entries(readPackages('package-lock.json')).every(
    // Optional ones are for other systems.
    ([path, { version, optional }]) => path === '' || optional || installed[path]?.version === version,
  );
}

function installPackages() {
  console.log('Installing packages');
  const { status, stderr } = spawnSync('npm ci', { cwd: at('.'), shell: true, encoding: 'utf8' });
  if (status === 0) return;
  if (/ENOTFOUND|EAI_AGAIN|ECONNREFUSED|ETIMEDOUT|ENETUNREACH/.test(stderr)) {
    throw new Problem('The packages could not be fetched: there is no way to the npm registry. Connect and try again.');
  }
  throw new Problem(`The packages could not be installed.\n${stderr}`);
}

export function setUp() {
  if (existsSync(at('.env'))) process.loadEnvFile(at('.env'));
  if (!isInstalled()) installPackages();
}
