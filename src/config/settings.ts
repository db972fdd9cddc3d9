/** Addresses and client keys that a build is given; `.env.example` lists them all. */
import settings from './settings.json';

export type SettingName = keyof typeof settings;

/** The built wallet comes from the sandbox itself; phones and the development server's pages are told where it is. */
const sandbox = typeof document === 'undefined' || __DEV__ ? settings.SANDBOX_URL : location.origin;

/** A value that begins with a slash is a path on the sandbox. */
export function setting(name: SettingName): string {
  const value = settings[name];
  return value.startsWith('/') ? sandbox + value : value;
}
