/**
 * The user's permissions for the camera, the microphone, photos and Face ID. An iPhone ends an app that uses one of
 * these without giving a reason in its Info.plist. Android refuses a permission that the app's manifest doesn't list,
 * without asking the user.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { nativeProjects } from '../../../scripts/build.mjs';
import type { Device, Note, Permission, PermissionAnswer } from '../device';

const REASONS: Record<Permission, string> = {
  camera: 'NSCameraUsageDescription',
  microphone: 'NSMicrophoneUsageDescription',
  photos: 'NSPhotoLibraryAddUsageDescription',
  face: 'NSFaceIDUsageDescription',
};

const PERMISSIONS: Record<Permission, string> = {
  camera: 'CAMERA',
  microphone: 'RECORD_AUDIO',
  photos: 'WRITE_EXTERNAL_STORAGE',
  face: 'USE_BIOMETRIC',
};

export function createPermissions({ os, asked, permissionAnswers: answers }: Device, note: Note) {
  const isAndroid = os === 'android';
  const file = isAndroid ? 'android/app/src/main/AndroidManifest.xml' : 'ios/Pelora/Info.plist';
  let declared = '';
  function isDeclared(what: Permission) {
    declared ||= readFileSync(join(nativeProjects, file), 'utf8');
    // Ignores lines that end in `tools:node="remove"`, because such a line removes a permission that a library has
    // added.
    const line = isAndroid ? `"android.permission.${PERMISSIONS[what]}"/>` : `<key>${REASONS[what]}</key>\\s*<string>.`;
    return new RegExp(line).test(declared);
  }
  function needReason(what: Permission) {
    if (isAndroid || isDeclared(what)) return;
    note('CRASH', `an iPhone ends an app that uses the ${what} without ${REASONS[what]}`);
  }
  const answerOf = (what: Permission) =>
    isAndroid && !isDeclared(what) ? 'never_ask_again' : (answers.get(what) ?? 'granted');
  return {
    needReason,
    isGranted: (what: Permission) => asked.includes(what) && answerOf(what) === 'granted',
    /**
     * Asks the user for a permission when the app first needs it, and returns the answer. After a refusal, only Android
     * asks again.
     */
    ask(what: Permission): PermissionAnswer {
      needReason(what);
      const answer = answerOf(what);
      const isOpen = !asked.includes(what) || (answer === 'denied' && isAndroid);
      if (isOpen && answer !== 'never_ask_again') asked.push(what);
      return answer === 'denied' && !isAndroid ? 'never_ask_again' : answer;
    },
  };
}

export type Permissions = ReturnType<typeof createPermissions>;
