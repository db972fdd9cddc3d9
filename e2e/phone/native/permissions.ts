/** The user's leave for what is private. An iPhone ends an app that can't tell in its Info.plist what it needs it for. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { nativeProjects } from '../../../scripts/build.mjs';
import type { Device, Leave, Note, Private } from '../device';

const REASONS: Record<Private, string> = {
  camera: 'NSCameraUsageDescription',
  microphone: 'NSMicrophoneUsageDescription',
  photos: 'NSPhotoLibraryAddUsageDescription',
  face: 'NSFaceIDUsageDescription',
};

export function createPermissions({ os, asked, leave }: Device, note: Note) {
  let infoPlist = '';
  function needReason(what: Private) {
    if (os !== 'ios') return;
    infoPlist ||= readFileSync(join(nativeProjects, 'ios/Pelora/Info.plist'), 'utf8');
    if (new RegExp(`<key>${REASONS[what]}</key>\\s*<string>.`).test(infoPlist)) return;
    note('CRASH', `an iPhone ends an app that uses the ${what} without ${REASONS[what]}`);
  }
  const answerOf = (what: Private) => leave.get(what) ?? 'granted';
  return {
    needReason,
    isGranted: (what: Private) => asked.includes(what) && answerOf(what) === 'granted',
    /** The user is asked at the first use. Once refused, only Android asks again. */
    ask(what: Private): Leave {
      needReason(what);
      const answer = answerOf(what);
      const isOpen = !asked.includes(what) || (answer === 'denied' && os === 'android');
      if (isOpen && answer !== 'never_ask_again') asked.push(what);
      return answer === 'denied' && os === 'ios' ? 'never_ask_again' : answer;
    },
  };
}

export type Permissions = ReturnType<typeof createPermissions>;
