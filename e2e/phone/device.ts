/** The phone itself: what it is, what it keeps, and what the app did to it. It outlives a restart of the app. */
import { cpSync, mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

export type System = 'android' | 'ios';

/** Whatever a phone notes about the app makes a test fail. */
export type Note = (kind: string, text: string) => void;

/** What an app uses only with its user's leave. */
export type Private = 'camera' | 'microphone' | 'photos' | 'face';

/** `never_ask_again` stands for those whom an app can't ask any more. */
export type Leave = 'granted' | 'denied' | 'never_ask_again';

/** An alert of the phone's own. */
export interface Alert {
  title?: string;
  message?: string;
  buttons: string[];
  /** -1 stands for a tap beside it. */
  answer: (index: number) => void;
}

interface KeychainEntry {
  value: string;
  /** Only the finger that was known when it was stored brings it out. */
  finger?: string;
}

export interface Device {
  readonly os: System;
  width: number;
  height: number;
  /** What lies under a notch or the system's bars. */
  insets: { top: number; left: number; right: number; bottom: number };

  // What it keeps.
  readonly folder: string;
  readonly keychain: Map<string, KeychainEntry>;
  clipboard: string;
  /** Seconds after which it wipes that by itself, which an iPhone can be told. */
  clipboardLifetime: number;

  // How things stand.
  /** How much larger than usual its user wants the letters. */
  letters: number;
  isOnline: boolean;
  /** Its disk takes nothing more. */
  isFull: boolean;
  /** The finger that it knows, if any, and whether the one that is laid on it is accepted. */
  finger: string;
  acceptsFinger: boolean;
  /** What the user answers when the app asks for something private; yes, when nothing stands here. */
  readonly leave: Map<Private, Leave>;
  /** "light" or "dark": its own setting, until the app asks for another look. */
  scheme: string;
  /** A link and a notification that were tapped, and that the app hasn't heard yet. */
  link: string | null;
  openedPush: object | null;

  // What the app did.
  /** The ids of the screens that it showed. */
  readonly screens: Set<string>;
  readonly alerts: Alert[];
  /** What the user was asked for: permissions, a finger. */
  readonly asked: string[];
  /** Links and texts for other apps. */
  readonly handedOn: string[];
  /** What it told its screen reader to say. */
  readonly heard: string[];
  refusesCapture: boolean;
  /** How often the back key led out of the app. */
  timesLeft: number;
}

/** With `before`, it keeps what that one keeps. */
export function createDevice(os: System, before?: Device): Device {
  const isAndroid = os === 'android';
  const folder = mkdtempSync(join(tmpdir(), 'pelora-phone-'));
  if (before) cpSync(before.folder, folder, { recursive: true });
  return {
    ...{ os, width: 360, height: 640 },
    insets: { top: isAndroid ? 24 : 47, left: 0, right: 0, bottom: isAndroid ? 16 : 34 },
    ...{ folder, keychain: new Map(before?.keychain), clipboard: before?.clipboard ?? '', clipboardLifetime: 0 },
    ...{
      letters: 1,
      isOnline: true,
      isFull: false,
      finger: '',
      acceptsFinger: true,
      scheme: 'light',
      link: null,
      openedPush: null,
    },
    ...{
      leave: new Map(),
      screens: new Set<string>(),
      alerts: [],
      asked: [],
      handedOn: [],
      heard: [],
      refusesCapture: false,
      timesLeft: 0,
    },
  };
}
