/**
 * Finds Chromium, Chrome or Edge for the tests. If there is none, installs Chromium on Debian systems, provided that
 * the tests run as root.
 */
import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { Problem } from './problem.mjs';

/**
 * Searches in a fixed order: CHROMIUM_PATH, the folders on PATH, then the platform's usual install
 * places. Only if all of these fail does it try apt-get, and then it searches again. The caller
 * gets the path of a program file or a Problem that says what to do.
 */
const { env, platform } = process;

const NAMES = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
  'microsoft-edge',
  'msedge',
];

/**
 * The empty string stands for the system-wide /Applications, HOME for the user's own. On Windows,
 * variables that aren't set are skipped, since `join` would throw on them.
 */
const USUAL_PLACES = {
  darwin: ['Chromium', 'Google Chrome', 'Microsoft Edge'].flatMap((name) =>
    ['', env.HOME].map((home) => `${home}/Applications/${name}.app/Contents/MacOS/${name}`),
  ),
  win32: [env.PROGRAMFILES, env['PROGRAMFILES(X86)'], env.LOCALAPPDATA]
    .filter(Boolean)
    .flatMap((folder) => [
      join(folder, 'Chromium/Application/chrome.exe'),
      join(folder, 'Google/Chrome/Application/chrome.exe'),
      join(folder, 'Microsoft/Edge/Application/msedge.exe'),
    ]),
};

function findChromium() {
  if (env.CHROMIUM_PATH) return env.CHROMIUM_PATH;
  const ending = platform === 'win32' ? '.exe' : '';
  // The order of folders on PATH counts first, the order of NAMES only within a folder.
  const onPath = (env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => NAMES.map((name) => join(folder, name + ending)));
  return [...onPath, ...(USUAL_PLACES[platform] ?? [])].find((file) => existsSync(file));
}

export function provideChromium() {
  const found = findChromium();
  // Only CHROMIUM_PATH can lead here, because the search returns other files only if they exist.
  if (found && !existsSync(found)) throw new Problem(`CHROMIUM_PATH is ${found}, but that file doesn't exist.`);
  if (found) return found;

  // Node has no `getuid` on Windows, hence the optional call.
  const isDebianRoot = existsSync('/usr/bin/apt-get') && process.getuid?.() === 0;
  if (isDebianRoot) {
    console.log('Installing Chromium');
    const apt = (...args) => spawnSync('apt-get', args, { env: { ...env, DEBIAN_FRONTEND: 'noninteractive' } });
    apt('update');
    apt('install', '--yes', '--no-install-recommends', 'chromium');
  }
  // The exit codes of apt-get aren't checked. Whether a browser can be found now decides.
  const installed = isDebianRoot && findChromium();
  if (installed) return installed;
  throw new Problem(
    'The tests need Chromium, Chrome or Edge. Install one of them, or set CHROMIUM_PATH to its program file.',
  );
}
