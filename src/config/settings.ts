/** Addresses and client keys that a build is given; `.env.example` lists them all. */
import settings from './settings.json';

export type SettingName = keyof typeof settings;

/** A path is one on the sandbox: in a page, on the server that the page came from. */
export function setting(name: SettingName): string {
  const value = settings[name];
  if (!value.startsWith('/')) return value;
  return (typeof document === 'undefined' ? settings.SANDBOX_URL : location.origin) + value;
}
