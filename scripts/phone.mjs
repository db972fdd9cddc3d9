/**
 * `npm run android` and `npm run ios`: start the app on a phone or a simulator, with a sandbox that other devices in
 * the local network can reach.
 */
import { spawn, spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { runExpo } from './build.mjs';
import { Problem } from './problem.mjs';
import { chosenPort, networkAddress, openSandbox } from './sandbox.mjs';
import { writeSettings } from './settings.mjs';

function findAndroidSdk() {
  const { ANDROID_HOME, ANDROID_SDK_ROOT } = process.env;
  const usual = ['Android/Sdk', 'Library/Android/sdk', 'AppData/Local/Android/Sdk'].map((path) =>
    join(homedir(), path),
  );
  const found = [ANDROID_HOME, ANDROID_SDK_ROOT, ...usual].find((path) => path && existsSync(path));
  if (!found) throw new Problem('The Android app needs Android Studio with its SDK: install it, or set ANDROID_HOME.');
  return found;
}

function checkXcode() {
  if (spawnSync('xcodebuild', ['-version']).status !== 0) {
    throw new Problem('The iOS app needs a Mac with Xcode.');
  }
}

/**
 * Forwards the sandbox's port from an Android phone to this computer. The sandbox's web sites have host names such as
 * "frame.localhost", and on a phone "localhost" is the phone itself.
 */
function forwardPort(sdk, port) {
  const adb = join(sdk, 'platform-tools', 'adb');
  const same = `tcp:${port}`;
  spawn(adb, ['wait-for-device', 'reverse', same, same], { stdio: 'ignore' }).on('error', (error) =>
    console.log(`The sandbox's sites can't be opened on the phone: ${error.message}`),
  );
}

export async function run(system) {
  const env = system === 'android' ? { ANDROID_HOME: findAndroidSdk() } : {};
  if (system === 'ios') checkXcode();
  const port = chosenPort();
  await openSandbox({ port, host: '0.0.0.0' });
  if (system === 'android') forwardPort(env.ANDROID_HOME, port);
  writeSettings({ ...process.env, SANDBOX_URL: `http://${networkAddress()}:${port}` });
  const { code } = await runExpo([`run:${system}`], { env, stdio: 'inherit' });
  process.exit(code);
}
