/** What an app uses only with its user's leave. An iPhone ends one that can't tell in its Info.plist what for. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { nativeProjects } from '../../../scripts/build.mjs';
import type { Device, Note } from '../device';

const REASONS = {
  camera: 'NSCameraUsageDescription',
  microphone: 'NSMicrophoneUsageDescription',
  photos: 'NSPhotoLibraryAddUsageDescription',
  face: 'NSFaceIDUsageDescription',
};

export type Private = keyof typeof REASONS;

/** `never_ask_again` stands for those whom an app can't ask any more. */
export type Leave = 'granted' | 'denied' | 'never_ask_again';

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
