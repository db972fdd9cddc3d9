/** `npm run android` and `npm run ios`: the app on a phone or its simulator, the sandbox open to the local network. */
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

/** The sandbox's sites stand under names of "localhost", which on a phone is the phone: its port leads here. */
function leadPortHere(sdk, port) {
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
  if (system === 'android') leadPortHere(env.ANDROID_HOME, port);
  writeSettings({ ...process.env, SANDBOX_URL: `http://${networkAddress()}:${port}` });
  const { code } = await runExpo([`run:${system}`], { env, stdio: 'inherit' });
  process.exit(code);
}
