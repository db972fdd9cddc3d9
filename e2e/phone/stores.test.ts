/** Tests for the native projects from which the apps for the app stores are built. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { nativeProjects } from '../../scripts/build.mjs';

const INFO = 'ios/Pelora/Info.plist';
const MANIFEST = 'android/app/src/main/AndroidManifest.xml';

test.for([
  ["an iPhone's push library reads no location", 'ios/Podfile', /^ENV\['ONESIGNAL_DISABLE_LOCATION'\] = 'true'$/m],
  ["Android's push library reads no location", 'android/gradle.properties', /^onesignal\.disableLocation=true$/m],
  ['the question about encryption is answered', INFO, /<key>ITSAppUsesNonExemptEncryption<\/key>\s*<false\/>/],
  ['Face ID has a reason of ours', INFO, /<key>NSFaceIDUsageDescription<\/key>\s*<string>To open/],
  ["an iPhone's build has the number of its version", INFO, /<key>CFBundleVersion<\/key>\s*<string>40109</],
  ["Android's build has the number of its version", 'android/app/build.gradle', /versionCode 40109$/m],
  ['an iPhone leaves amounts as they are where one reads from the right', INFO, /supportsRTL<\/key>\s*<false\/>/],
  ['so does Android', 'android/app/src/main/res/values/strings.xml', /supportsRTL"[^>]*>false</],
  ['an iPhone shows the wallet in a scene', INFO, /<key>UIApplicationSceneManifest<[\s\S]*>EXExpoAppSceneDelegate</],
  ["Android lets no other app into the wallet's task", MANIFEST, /"\.MainActivity"[^>]* android:taskAffinity=""/],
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
