/** Prepares a checkout for the npm commands: loads the file .env and installs missing packages. */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { utimes } from 'node:fs/promises';
import { setTimeout } from 'node:timers/promises';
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

/**
 * Exists while a command installs the packages. That command touches the file every second, so a file that stays
 * unchanged was left behind by a command that was killed.
 */
const lock = at('.expo/installing');
const SECOND = 1000;

const touchedAt = () => statSync(lock, { throwIfNoEntry: false })?.mtimeMs;

/** Waits while another command installs the packages, because two installations would delete each other's files. */
async function waitForOther() {
  let last = touchedAt();
  if (!last) return;
  console.log('Waiting until another command has installed the packages');
  for (let unchanged = 0; unchanged < 5; unchanged++) {
    await setTimeout(SECOND);
    const touched = touchedAt();
    if (!touched) return;
    if (touched !== last) unchanged = 0;
    last = touched;
  }
  rmSync(lock, { force: true });
}

/** Creates the lock. Returns whether it did: two commands may start at the same moment. */
function takeLock() {
  mkdirSync(at('.expo'), { recursive: true });
  try {
    writeFileSync(lock, '', { flag: 'wx' });
    return true;
  } catch (error) {
    if (error.code === 'EEXIST') return false;
    throw error;
  }
}

const SIGNALS = ['SIGINT', 'SIGTERM', 'SIGHUP'];

/**
 * Runs npm. If this command is stopped, for example with Ctrl+C, npm is killed. Otherwise npm would go on for a minute,
 * and then remove node_modules.
 */
async function runNpm(command) {
  // `exec` replaces the shell with npm. Otherwise only the shell would be killed, as on Windows, which has no `exec`.
  const exec = process.platform === 'win32' ? '' : 'exec ';
  const npm = spawn(`${exec}npm ${command}`, { cwd: at('.'), shell: true, stdio: ['ignore', 'ignore', 'pipe'] });
  const stop = (signal) => {
    npm.kill('SIGKILL');
    rmSync(lock, { force: true });
    process.off(signal, stop);
    process.kill(process.pid, signal);
  };
  // Not `once`: closing a terminal sends SIGHUP twice, and the second one would end this process before npm is killed.
  for (const signal of SIGNALS) process.on(signal, stop);
  let stderr = '';
  npm.stderr.on('data', (text) => (stderr += text));
  const [status] = await once(npm, 'close');
  for (const signal of SIGNALS) process.off(signal, stop);
  return { status, stderr };
}

const NETWORK_ERROR = /ENOTFOUND|EAI_AGAIN|ECONNREFUSED|ECONNRESET|ENETUNREACH|TIMEOUT|ETIMEDOUT/;

async function installPackages() {
  console.log('Installing packages');
  // Checks the connection first, because without a connection `npm ci` would retry for minutes before it fails.
  const ping = await runNpm('ping --fetch-retries=0 --fetch-timeout=10000');
  const isOffline = NETWORK_ERROR.test(ping.stderr);
  const { status, stderr } = await runNpm(isOffline ? 'ci --offline' : 'ci');
  if (status === 0) return;
  if (isOffline || NETWORK_ERROR.test(stderr)) {
    throw new Problem(
      "The packages could not be fetched: the npm registry can't be reached. Check your connection and try again.",
    );
  }
  throw new Problem(`The packages could not be installed.\n${stderr}`);
}

async function providePackages() {
  await waitForOther();
  if (isInstalled()) return;
  if (!takeLock()) return providePackages();
  const touching = setInterval(() => utimes(lock, new Date(), new Date()).catch(() => {}), SECOND);
  try {
    await installPackages();
  } finally {
    clearInterval(touching);
    rmSync(lock, { force: true });
  }
}

export async function setUp() {
  loadEnvFile();
  await providePackages();
}
