/**
 * The simulated phone: its hardware, its stored data, its settings, and a record of what the app did. If the app is
 * restarted, its device stays the same.
 */
import { cpSync, mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

export type System = 'android' | 'ios';

/** Records a problem with the app, such as a crash or a warning. Each recorded problem makes the test fail. */
export type Note = (kind: string, text: string) => void;

/** Things that an app can only use with the user's permission. */
export type Permission = 'camera' | 'microphone' | 'photos' | 'face';

/**
 * The user's answer to a permission request. `never_ask_again` means that the user refused and the app can't ask again.
 */
export type PermissionAnswer = 'granted' | 'denied' | 'never_ask_again';

/** An alert of the operating system, not of the app. */
export interface Alert {
  title?: string;
  message?: string;
  buttons: string[];
  /** Presses the button at `index`. -1 means a tap beside the alert, which closes it. */
  answer: (index: number) => void;
}

interface KeychainEntry {
  value: string;
  /**
   * The fingerprint that protects the entry. If set, the user has to touch the fingerprint sensor before the app can
   * read the entry. The entry is lost when another fingerprint is registered on the phone.
   */
  fingerprint?: string;
}

export interface Device {
  readonly os: System;
  width: number;
  height: number;
  /** Widths in points of the screen's margins that lie under a notch or the system's bars. */
  insets: { top: number; left: number; right: number; bottom: number };

  // Stored data.
  readonly folder: string;
  readonly keychain: Map<string, KeychainEntry>;
  clipboard: string;
  /** Seconds after which the phone clears the clipboard automatically, or 0 for never. Only an iPhone offers this. */
  clipboardLifetime: number;

  // Settings and state, which tests can change.
  /** The user's text size, as a factor of the normal size. */
  textScale: number;
  isOnline: boolean;
  /**
   * False if Android has closed the app's window to free memory, although the app still runs. Calls that need the
   * window fail then.
   */
  hasWindow: boolean;
  /** True if the disk is full. Then nothing can be stored. */
  isFull: boolean;
  /**
   * The fingerprint that is registered on the phone, or "" for none. If `acceptsFingerprint` is false, the sensor
   * refuses every touch, as it refuses a stranger's finger.
   */
  fingerprint: string;
  acceptsFingerprint: boolean;
  /** The user's answers to permission requests. Permissions that aren't in the map are granted. */
  readonly permissionAnswers: Map<Permission, PermissionAnswer>;
  /** The colour scheme: "light" or "dark". The phone's setting, until the app chooses another scheme for itself. */
  scheme: string;
  /** A link and a notification that the user has tapped, but that the app hasn't received yet. */
  link: string | null;
  openedPush: object | null;
  /** The id that the push service has assigned to the app, or "" until the app first starts the service. */
  pushId: string;

  // Record of what the app did.
  /** Ids of all screens that the app has shown. */
  readonly screens: Set<string>;
  readonly alerts: Alert[];
  /**
   * Each request that the phone has shown to the user: for a permission, for a touch of the fingerprint sensor
   * ("finger"), or for reading the clipboard ("paste").
   */
  readonly asked: string[];
  /** Links and texts that the app has passed to other apps, and "settings" for the phone's settings. */
  readonly passedToApps: string[];
  /** Texts that the app has given to the screen reader to read out. */
  readonly announced: string[];
  refusesCapture: boolean;
  /** How often a press on Android's back key has closed the app. */
  exits: number;
}

/** Creates a phone without stored data, or with a copy of the stored data of `before`. */
export function createDevice(os: System, before?: Device): Device {
  const isAndroid = os === 'android';
  const folder = mkdtempSync(join(tmpdir(), 'pelora-phone-'));
  if (before) cpSync(before.folder, folder, { recursive: true });
  return {
    os,
    width: 360,
    height: 640,
    insets: { top: isAndroid ? 24 : 47, left: 0, right: 0, bottom: isAndroid ? 16 : 34 },
    folder,
    keychain: new Map(before?.keychain),
    clipboard: before?.clipboard ?? '',
    clipboardLifetime: 0,
    textScale: 1,
    isOnline: true,
    hasWindow: true,
    isFull: false,
    fingerprint: '',
    acceptsFingerprint: true,
    scheme: 'light',
    link: null,
    openedPush: null,
    pushId: before?.pushId ?? '',
    permissionAnswers: new Map(),
    screens: new Set<string>(),
    alerts: [],
    asked: [],
    passedToApps: [],
    announced: [],
    refusesCapture: false,
    exits: 0,
  };
}
