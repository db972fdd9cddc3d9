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
  // Stops at the first project with errors, because the second one would report those in the app's code again.
  const hasErrors = ['.', 'src'].some(
    (project) => spawnSync('tsc', ['--noEmit', '-p', project], { cwd, shell: true, stdio: 'inherit' }).status !== 0,
  );
  process.exitCode = hasErrors ? 1 : 0;
}
