/** Settings of a build: server addresses and client keys. `.env.example` explains each of them. */
import { sandboxUrl } from './sandboxUrl';
import settings from './settings.json';

export type SettingName = keyof typeof settings;

/**
 * Returns a setting. A value that begins with "/" is a path on the sandbox. A value such as "//video/embed/" is the
 * path "/embed/" on the sandbox's subdomain "video".
 */
export function setting(name: SettingName): string {
  const value = settings[name];
  const [, page, path] = /^\/\/([^/]+)(.*)/.exec(value) ?? [];
  // An IP address can't have subdomains, so "localhost" replaces it.
  if (page)
    return sandboxUrl.replace(/\/\/([\d.]+(?=:|$))?/, (_, numbers) => `//${page}.${numbers ? 'localhost' : ''}`) + path;
  return value.startsWith('/') ? sandboxUrl + value : value;
}
