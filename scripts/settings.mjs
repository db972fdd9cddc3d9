/** Writes the settings that go into the app: the defaults of .env.example and what changes them. */
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { parseEnv } from 'node:util';

const at = (path) => fileURLToPath(new URL(`../${path}`, import.meta.url));

export function writeSettings(changes = {}) {
  const defaults = Object.entries(parseEnv(readFileSync(at('.env.example'), 'utf8')));
  const settings = Object.fromEntries(defaults.map(([name, value]) => [name, changes[name] ?? value]));
  const text = `${JSON.stringify(settings, null, 2)}\n`;
  const file = at('src/config/settings.json');
  // An unchanged file keeps its time, by which a build is known to be fresh.
  if (!existsSync(file) || readFileSync(file, 'utf8') !== text) writeFileSync(file, text);
  return settings;
}
