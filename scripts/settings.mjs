/** Writes the app's settings: the defaults of .env.example, changed by .env, changed by the environment. */
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { parseEnv } from 'node:util';

const at = (path) => fileURLToPath(new URL(`../${path}`, import.meta.url));
const target = at('src/config/settings.json');

export function writeSettings() {
  const given = { ...(existsSync(at('.env')) && parseEnv(readFileSync(at('.env'), 'utf8'))), ...process.env };
  const defaults = parseEnv(readFileSync(at('.env.example'), 'utf8'));
  const settings = Object.fromEntries(Object.entries(defaults).map(([name, value]) => [name, given[name] ?? value]));
  const text = `${JSON.stringify(settings, null, 2)}\n`;
  // An unchanged file keeps its time, so that the build is known to be fresh.
  if (!existsSync(target) || readFileSync(target, 'utf8') !== text) writeFileSync(target, text);
}
