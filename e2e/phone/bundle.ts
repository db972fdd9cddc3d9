/** The script that a phone runs. */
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

/** The number of the module that exports this. */
export function moduleWith(os: System, name: string) {
  const [, after = ''] = readFileSync(bundleOf(os), 'utf8').split(new RegExp(`\\n  (?:var|function) ${name}\\b`));
  return Number(/\n\},(\d+),\[/.exec(after)?.[1]);
}

const scripts = new Map<System, Script>();

/** Read once for all runs. */
export function scriptOf(os: System) {
  // As the stores' wallets have it: without a key there are no notifications.
  const read = () => readFileSync(bundleOf(os), 'utf8').replace('"ONE_SIGNAL_KEY": ""', '"ONE_SIGNAL_KEY": "key"');
  const script = scripts.get(os) ?? new Script(read(), { filename: 'index.js' });
  scripts.set(os, script);
  return script;
}
