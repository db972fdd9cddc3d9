/** `npm run bench`: runs every measurement of bench/, one after the other. */
import { spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { writeSettings } from './settings.mjs';

export function run() {
  writeSettings();
  const folder = fileURLToPath(new URL('../bench', import.meta.url));
  const failed = readdirSync(folder)
    .filter((name) => name.endsWith('.ts'))
    .filter((name) => spawnSync('tsx', [name], { cwd: folder, shell: true, stdio: 'inherit' }).status !== 0);
  process.exitCode = failed.length ? 1 : 0;
}
