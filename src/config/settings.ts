/** Addresses and client keys that a build is given; `.env.example` lists them all. */
import { sandboxUrl } from './sandboxUrl';
import settings from './settings.json';

export type SettingName = keyof typeof settings;

/** A value that begins with a slash is a path on the sandbox, one with two slashes a page under a name of its own. */
export function setting(name: SettingName): string {
  const value = settings[name];
  const [, page, path] = /^\/\/([^/]+)(.*)/.exec(value) ?? [];
  // An address of numbers takes no names before it.
  if (page)
    return sandboxUrl.replace(/\/\/([\d.]+(?=:|$))?/, (_, numbers) => `//${page}.${numbers ? 'localhost' : ''}`) + path;
  return value.startsWith('/') ? sandboxUrl + value : value;
}
