/** Prepares a checkout for the npm commands: loads the file .env and installs missing packages. */
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { Problem } from './problem.mjs';
import { loadEnvFile } from './settings.mjs';

const at = (path) => fileURLToPath(new URL(`../${path}`, import.meta.url));
const readPackages = (path) => JSON.parse(readFileSync(at(path), 'utf8')).packages;

/**
 * Returns whether the installed packages are those of package-lock.json. npm lists what it installed in
 * node_modules/.package-lock.json.
 */
function isInstalled() {
  if (!existsSync(at('node_modules/.package-lock.json'))) return false;
  const installed = readPackages('node_modules/.package-lock.json');
  return Object.entries(readPackages('package-lock.json')).every(
    // Optional packages may be missing, because some are for other operating systems.
    ([path, { version, optional }]) => path === '' || optional || installed[path]?.version === version,
  );
}

const runNpm = (command) => spawnSync(`npm ${command}`, { cwd: at('.'), shell: true, encoding: 'utf8' });
const NETWORK_ERROR = /ENOTFOUND|EAI_AGAIN|ECONNREFUSED|ECONNRESET|ENETUNREACH|TIMEOUT|ETIMEDOUT/;

function installPackages() {
  console.log('Installing packages');
  // Checks the connection first, because without a connection `npm ci` would retry for minutes before it fails.
  const isOffline = NETWORK_ERROR.test(runNpm('ping --fetch-retries=0 --fetch-timeout=10000').stderr);
  const { status, stderr } = runNpm(isOffline ? 'ci --offline' : 'ci');
  if (status === 0) return;
  if (isOffline || NETWORK_ERROR.test(stderr)) {
    throw new Problem(
      "The packages could not be fetched: the npm registry can't be reached. Check your connection and try again.",
    );
  }
  throw new Problem(`The packages could not be installed.\n${stderr}`);
}

export function setUp() {
  loadEnvFile();
  if (!isInstalled()) installPackages();
}
