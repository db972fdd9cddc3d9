/** Tests for the native projects from which the apps for the app stores are built. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { nativeProjects } from '../../scripts/build.mjs';

const INFO = 'ios/Pelora/Info.plist';
const MANIFEST = 'android/app/src/main/AndroidManifest.xml';

// Each row holds the title, the file within the native projects and the pattern that the file must
// match. With the flag "m", "^" and "$" stand for the ends of a line, so a setting that is
// commented out doesn't count. In the property lists, "\s*" ties the value to the key right before
// it. Both rows with 40109 must change together with the version.
test.for([
  ['iOS: the push library reads no location', 'ios/Podfile', /^ENV\['ONESIGNAL_DISABLE_LOCATION'\] = 'true'$/m],
  ['Android: the push library reads no location', 'android/gradle.properties', /^onesignal\.disableLocation=true$/m],
  ['iOS: the encryption is declared exempt', INFO, /<key>ITSAppUsesNonExemptEncryption<\/key>\s*<false\/>/],
  ['iOS: the reason for using Face ID is given', INFO, /<key>NSFaceIDUsageDescription<\/key>\s*<string>To open/],
  ['iOS: the build number comes from the version', INFO, /<key>CFBundleVersion<\/key>\s*<string>40109</],
  ['Android: the version code comes from the version', 'android/app/build.gradle', /versionCode 40109$/m],
  ['iOS: screens are never mirrored', INFO, /supportsRTL<\/key>\s*<false\/>/],
  ['Android: screens are never mirrored', 'android/app/src/main/res/values/strings.xml', /supportsRTL"[^>]*>false</],
  ['iOS: a scene delegate is declared', INFO, /<key>UIApplicationSceneManifest<[\s\S]*>EXExpoAppSceneDelegate</],
  ["Android: other apps can't join the wallet's task", MANIFEST, /"\.MainActivity"[^>]* android:taskAffinity=""/],
] as const)('%s', ([, file, expected]) => {
  expect(readFileSync(join(nativeProjects, file), 'utf8')).toMatch(expected);
});

test.for(['pt', 'es'])('an iPhone explains its permission requests in %s', (language) => {
  const read = (file: string) => readFileSync(join(nativeProjects, file), 'utf8');
  const asked = read(INFO).match(/NS\w+UsageDescription/g);
  const strings = read(`ios/Pelora/Supporting/${language}.lproj/InfoPlist.strings`);
  // The lookahead demands a text that isn't empty, but keeps it out of the match, so that bare
  // keys are compared. Both lists are sorted because the files may order them differently. A
  // missing translation fails, and so does a surplus one.
  expect(strings.match(/^NS\w+UsageDescription(?= = ".+";$)/gm)?.sort()).toEqual(asked?.sort());
  // Xcode includes only files that the project lists, so the existence of the translation isn't
  // enough.
  expect(read('ios/Pelora.xcodeproj/project.pbxproj')).toContain(`${language}.lproj/InfoPlist.strings`);
  // The list must contain English. Otherwise an iPhone whose first language is English and whose second is Portuguese
  // would ask in Portuguese.
  expect(read(INFO)).toMatch(/<key>CFBundleLocalizations<\/key>\s*<array>\s*<string>en</);
});
