/** Settings of a build: server addresses and client keys. `.env.example` explains each of them. */
import { sandboxUrl } from './sandboxUrl';
import settings from './settings.json';

export type SettingName = keyof typeof settings;

/**
 * Returns a setting. A value that begins with "/" is a path on the sandbox. "//video/embed/" means the path "/embed/"
 * on the sandbox's site "video", which has its own host name.
 */
export function setting(name: SettingName): string {
  const value = settings[name];
  const [, page, path] = /^\/\/([^/]+)(.*)/.exec(value) ?? [];
  // A site's name can't stand before an IP address, so "localhost" replaces the address.
  if (page)
    return sandboxUrl.replace(/\/\/([\d.]+(?=:|$))?/, (_, numbers) => `//${page}.${numbers ? 'localhost' : ''}`) + path;
  return value.startsWith('/') ? sandboxUrl + value : value;
}
