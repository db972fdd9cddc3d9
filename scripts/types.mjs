/**
 * `npm run types`: checks the types of the whole project. Then checks the app's own code again, with only the built-in
 * functions that phones have.
 */
import { spawnSync } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { writeSettings } from './settings.mjs';

const cwd = fileURLToPath(new URL('..', import.meta.url));

export function run() {
  writeSettings();
  const projects = ['.', 'src'].map((project) =>
    spawnSync('tsc', ['--noEmit', '-p', project], { cwd, shell: true, stdio: 'inherit' }),
  );
  process.exitCode = projects.some(({ status }) => status !== 0) ? 1 : 0;
}
