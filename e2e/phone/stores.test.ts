/** Tests for the native projects from which the apps for the app stores are built. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { nativeProjects } from '../../scripts/build.mjs';

const INFO = 'ios/Pelora/Info.plist';
const MANIFEST = 'android/app/src/main/AndroidManifest.xml';

test.for([
  [
    "the push library doesn't read the location on iOS",
    'ios/Podfile',
    /^ENV\['ONESIGNAL_DISABLE_LOCATION'\] = 'true'$/m,
  ],
  [
    "the push library doesn't read the location on Android",
    'android/gradle.properties',
    /^onesignal\.disableLocation=true$/m,
  ],
  [
    "Info.plist answers the App Store's question about encryption",
    INFO,
    /<key>ITSAppUsesNonExemptEncryption<\/key>\s*<false\/>/,
  ],
  ['Info.plist explains why the wallet uses Face ID', INFO, /<key>NSFaceIDUsageDescription<\/key>\s*<string>To open/],
  ['the build number on iOS comes from the version', INFO, /<key>CFBundleVersion<\/key>\s*<string>40109</],
  ['the version code on Android comes from the version', 'android/app/build.gradle', /versionCode 40109$/m],
  ["screens aren't mirrored for right-to-left languages on iOS", INFO, /supportsRTL<\/key>\s*<false\/>/],
  [
    "screens aren't mirrored for right-to-left languages on Android",
    'android/app/src/main/res/values/strings.xml',
    /supportsRTL"[^>]*>false</,
  ],
  ['the iOS app declares a scene delegate', INFO, /<key>UIApplicationSceneManifest<[\s\S]*>EXExpoAppSceneDelegate</],
  [
    "other Android apps can't add their screens to the wallet's task",
    MANIFEST,
    /"\.MainActivity"[^>]* android:taskAffinity=""/,
  ],
] as const)('%s', ([, file, expected]) => {
  expect(readFileSync(join(nativeProjects, file), 'utf8')).toMatch(expected);
});

test.for(['pt', 'es'])('an iPhone explains its permission requests in %s', (language) => {
  const read = (file: string) => readFileSync(join(nativeProjects, file), 'utf8');
  const asked = read(INFO).match(/NS\w+UsageDescription/g);
  const strings = read(`ios/Pelora/Supporting/${language}.lproj/InfoPlist.strings`);
  expect(strings.match(/^NS\w+UsageDescription(?= = ".+";$)/gm)?.sort()).toEqual(asked?.sort());
  expect(read('ios/Pelora.xcodeproj/project.pbxproj')).toContain(`${language}.lproj/InfoPlist.strings`);
  // The list must contain English. Otherwise an iPhone whose first language is English and whose second is Portuguese
  // would ask in Portuguese.
  expect(read(INFO)).toMatch(/<key>CFBundleLocalizations<\/key>\s*<array>\s*<string>en</);
});
