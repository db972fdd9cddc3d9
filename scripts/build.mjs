/** Builds the wallet for the browser and for phones, unless nothing changed since the last build. */
import { spawn } from 'node:child_process';
import { cpSync, mkdirSync, readdirSync, renameSync, rmSync, statSync, symlinkSync, utimesSync } from 'node:fs';
import { basename, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { writeLicenses } from '../src/platform/licenses.cjs';
import { finishPage } from './firstPage.mjs';
import { writePageScript } from './pageScript.cjs';
import { Problem } from './problem.mjs';

const root = fileURLToPath(new URL('..', import.meta.url));
const SOURCES = [
  'src ui corvane-browser wallet-sdk public index.ts',
  'app.json babel.config.cjs metro.config.cjs scripts/firstPage.mjs package-lock.json',
].join(' ');

export const dist = join(root, 'dist');
export const phoneBundles = join(root, '.expo/phones');
export const nativeProjects = join(root, '.expo/native');

/** A folder's own time tells of files that were removed. */
function newestChange(path) {
  const found = statSync(path, { throwIfNoEntry: false });
  if (!found) return 0;
  const within = found.isDirectory() ? readdirSync(path).filter((name) => !name.includes('.test.')) : [];
  return Math.max(found.mtimeMs, ...within.map((name) => newestChange(join(path, name))));
}

/** Runs Expo's own command without its questions, updates and reports; answers its exit code and what it said. */
export function runExpo(args, { env = {}, stdio = 'pipe', cwd = root } = {}) {
  const expo = spawn(process.execPath, [join(root, 'node_modules/expo/bin/cli'), ...args], {
    cwd,
    stdio,
    env: { ...process.env, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', ...env },
  });
  let output = '';
  for (const stream of [expo.stdout, expo.stderr]) stream?.on('data', (text) => (output += text));
  return new Promise((resolve) => expo.on('close', (code) => resolve({ code, output })));
}

async function build(name, folder, options, finish = () => {}) {
  // Written by the build itself, it would count as a change after it.
  writePageScript();
  const changed = Math.max(...SOURCES.split(' ').map((source) => newestChange(join(root, source))));
  const last = statSync(join(folder, 'metadata.json'), { throwIfNoEntry: false });
  if (last && last.mtimeMs > changed) return;

  console.log(`Building ${name}`);
  const started = new Date();
  const fresh = join(root, '.expo', `${basename(folder)}-${process.pid}`);
  const { code, output } = await runExpo(['export', ...options, '--output-dir', fresh], { env: { CI: '1' } });
  if (code !== 0) throw new Problem(`This could not be built: ${name}\n${output}`);
  await finish(fresh);
  // What changed during the build belongs to the next one.
  utimesSync(join(fresh, 'metadata.json'), started, started);
  rmSync(folder, { recursive: true, force: true });
  renameSync(fresh, folder);
}

export const buildWallet = () =>
  build('the wallet', dist, ['--platform', 'web'], async (folder) => {
    writeLicenses(folder);
    await finishPage(folder);
  });

/** The scripts as they are before the phones' compiler reads them. */
export const buildPhoneBundles = () =>
  build("the phones' wallets", phoneBundles, [
    ...['--platform', 'android', '--platform', 'ios'],
    ...['--no-bytecode', '--no-minify'],
  ]);

/** What Xcode and Android Studio build. Written apart, since a person may have projects of their own in the checkout. */
export async function buildNativeProjects() {
  const changed = Math.max(
    ...['app.json', 'package-lock.json', 'src/platform', 'src/assets/app'].map((source) =>
      newestChange(join(root, source)),
    ),
  );
  if ((statSync(nativeProjects, { throwIfNoEntry: false })?.mtimeMs ?? 0) > changed) return;

  const fresh = `${nativeProjects}-${process.pid}`;
  mkdirSync(fresh, { recursive: true });
  for (const file of ['app.json', 'package.json']) cpSync(join(root, file), join(fresh, file));
  for (const folder of ['node_modules', 'src']) symlinkSync(join(root, folder), join(fresh, folder), 'junction');
  const { code, output } = await runExpo(['prebuild', '--no-install', '--platform', 'all'], {
    cwd: fresh,
    env: { CI: '1', EXPO_NO_GIT_STATUS: '1' },
  });
  // Whoever looks through the checkout must not find everything twice.
  for (const name of ['node_modules', 'src', 'package.json', 'app.json']) rmSync(join(fresh, name));
  if (code !== 0) throw new Problem(`The native projects could not be made\n${output}`);
  rmSync(nativeProjects, { recursive: true, force: true });
  renameSync(fresh, nativeProjects);
}
