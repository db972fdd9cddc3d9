/** Builds the wallet for web browsers and for phones, unless nothing changed since the last build. */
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
  'app.json babel.config.cjs metro.config.cjs scripts/firstPage.mjs scripts/webFiles.cjs package-lock.json',
].join(' ');

export const dist = join(root, 'dist');
export const phoneBundles = join(root, '.expo/phones');
export const nativeProjects = join(root, '.expo/native');

/**
 * Returns when a file, or anything in a folder, last changed. A folder's own modification time is included, because it
 * shows that files were deleted.
 */
function newestChange(path) {
  const found = statSync(path, { throwIfNoEntry: false });
  if (!found) return 0;
  const within = found.isDirectory() ? readdirSync(path).filter((name) => !name.includes('.test.')) : [];
  return Math.max(found.mtimeMs, ...within.map((name) => newestChange(join(path, name))));
}

/** Runs Expo's command without questions, update checks and telemetry. Resolves with its exit code and its output. */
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
  // Updates pageScript.js before the check for changes. Otherwise Metro would write the file during the build, and the
  // file's newer modification time would trigger another build.
  writePageScript();
  const changed = Math.max(...SOURCES.split(' ').map((source) => newestChange(join(root, source))));
  const last = statSync(join(folder, 'metadata.json'), { throwIfNoEntry: false });
  if (last && last.mtimeMs > changed) return;

  console.log(`Building ${name}`);
  const started = new Date();
  const fresh = join(root, '.expo', `${basename(folder)}-${process.pid}`);
  const { code, output } = await runExpo(['export', ...options, '--output-dir', fresh], { env: { CI: '1' } });
  if (code !== 0) throw new Problem(`Building ${name} failed\n${output}`);
  await finish(fresh);
  // Sets the build's modification time to the time at which the build started, so that files that changed during the
  // build trigger the next one.
  utimesSync(join(fresh, 'metadata.json'), started, started);
  rmSync(folder, { recursive: true, force: true });
  renameSync(fresh, folder);
}

export const buildWallet = () =>
  build('the wallet for the browser', dist, ['--platform', 'web'], async (folder) => {
    writeLicenses(folder);
    await finishPage(folder);
  });

/** Builds the JavaScript of the phone apps for tests: plain text, not compiled to the bytecode that phones run. */
export const buildPhoneBundles = () =>
  build('the phone apps for the tests', phoneBundles, [
    '--platform',
    'android',
    '--platform',
    'ios',
    '--no-bytecode',
    '--no-minify',
  ]);

/**
 * Generates the projects that Android Studio and Xcode build, for tests. They go to a folder of their own, because a
 * developer may have changed the `android` and `ios` folders of the checkout.
 */
export async function buildNativeProjects() {
  const changed = Math.max(
    ...['app.json', 'package-lock.json', 'src/platform', 'src/assets/app'].map((source) =>
      newestChange(join(root, source)),
    ),
  );
  if ((statSync(nativeProjects, { throwIfNoEntry: false })?.mtimeMs ?? 0) > changed) return;

  const started = new Date();
  const fresh = `${nativeProjects}-${process.pid}`;
  mkdirSync(fresh, { recursive: true });
  for (const file of ['app.json', 'package.json']) cpSync(join(root, file), join(fresh, file));
  for (const folder of ['node_modules', 'src']) symlinkSync(join(root, folder), join(fresh, folder), 'junction');
  const { code, output } = await runExpo(['prebuild', '--no-install', '--platform', 'all'], {
    cwd: fresh,
    env: { CI: '1', EXPO_NO_GIT_STATUS: '1' },
  });
  // Removes the links and copies, so that a search through the checkout doesn't find every file twice.
  for (const name of ['node_modules', 'src', 'package.json', 'app.json']) rmSync(join(fresh, name));
  if (code !== 0) throw new Problem(`Generating the native projects failed\n${output}`);
  utimesSync(fresh, started, started);
  rmSync(nativeProjects, { recursive: true, force: true });
  renameSync(fresh, nativeProjects);
}
