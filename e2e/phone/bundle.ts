/** Finds and compiles the scripts that are built for the phones. */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { Script } from 'node:vm';
import { phoneBundles } from '../../scripts/build.mjs';
import type { System } from './device';

export function bundleOf(os: System) {
  const folder = join(phoneBundles, '_expo/static/js', os);
  const [name = ''] = readdirSync(folder);
  return join(folder, name);
}

/** Returns the id of the bundle's module that declares the function or variable `name`. */
export function moduleWith(os: System, name: string) {
  const [, after = ''] = readFileSync(bundleOf(os), 'utf8').split(new RegExp(`\\n  (?:var|function) ${name}\\b`));
  return Number(/\n\},(\d+),\[/.exec(after)?.[1]);
}

const scripts = new Map<System, Script>();

/** Returns the compiled script. All runs of the app share it, because compiling takes long. */
export function scriptOf(os: System) {
  // Adds a key for the push service, as in released apps. Without a key, the wallet has no notifications.
  const read = () => readFileSync(bundleOf(os), 'utf8').replace('"ONE_SIGNAL_KEY": ""', '"ONE_SIGNAL_KEY": "key"');
  const script = scripts.get(os) ?? new Script(read(), { filename: 'index.js' });
  scripts.set(os, script);
  return script;
}
