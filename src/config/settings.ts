/** Addresses and client keys that a build is given; `.env.example` lists them all. */
import settings from './settings.json';

export type SettingName = keyof typeof settings;

/** The development server's sandbox listens on the port after its own; the built wallet comes from the sandbox itself. */
const besides = ({ protocol, hostname, port }: Location) => `${protocol}//${hostname}:${Number(port) + 1}`;

const sandbox = typeof document === 'undefined' ? settings.SANDBOX_URL : __DEV__ ? besides(location) : location.origin;

/** A value that begins with a slash is a path on the sandbox, one with two slashes a page under a name of its own. */
export function setting(name: SettingName): string {
  const value = settings[name];
  const [, page, path] = /^\/\/([^/]+)(.*)/.exec(value) ?? [];
  // An address of numbers takes no names before it.
  if (page)
    return sandbox.replace(/\/\/([\d.]+(?=:|$))?/, (_, numbers) => `//${page}.${numbers ? 'localhost' : ''}`) + path;
  return value.startsWith('/') ? sandbox + value : value;
}
