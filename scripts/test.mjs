/** `npm test`: runs all checks, in parallel where that saves time, and prints the total of all tests. */
import { spawn } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { buildNativeProjects, buildPhoneBundles, buildWallet } from './build.mjs';
import { provideChromium } from './chromium.mjs';
import { writeSettings } from './settings.mjs';

const root = fileURLToPath(new URL('..', import.meta.url));
const env = { ...process.env, CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', EXPO_NO_GIT_STATUS: '1' };

const total = { passed: 0, failed: 0 };

/** Runs a command and prints whether it succeeded, with the command's output if it failed. */
async function runStep(name, command) {
  const started = Date.now();
  const { code, output } = await new Promise((resolve) => {
    const child = spawn(command, { cwd: root, env, shell: true, stdio: ['ignore', 'pipe', 'pipe'] });
    let output = '';
    for (const stream of [child.stdout, child.stderr]) stream.on('data', (text) => (output += text));
    child.on('close', (code) => resolve({ code, output }));
  });
  const seconds = ((Date.now() - started) / 1000).toFixed(1);
  console.log(`${code === 0 ? 'ok    ' : 'FAILED'} ${name} (${seconds} s)${code === 0 ? '' : `\n${output}`}`);
  return code === 0;
}

/** A check that fails counts as a failed test. */
async function check(name, command) {
  if (!(await runStep(name, command))) total.failed++;
}

/**
 * Runs tests and adds the numbers from the test runner's report to the total. A run that crashed or found no tests
 * counts as one failure.
 */
async function runTests(name, options, scratch) {
  const report = join(scratch, `${name.replace(' ', '-')}.json`);
  const ok = await runStep(
    name,
    `vitest run ${options} --reporter=default --reporter=json --outputFile.json="${report}"`,
  );
  const { numPassedTests = 0, numFailedTests = 0 } = existsSync(report) ? JSON.parse(readFileSync(report, 'utf8')) : {};
  total.passed += numPassedTests;
  total.failed += numFailedTests || (ok && numPassedTests ? 0 : 1);
}

export async function run() {
  provideChromium();
  writeSettings();
  const scratch = mkdtempSync(join(tmpdir(), 'pelora-'));
  try {
    await Promise.all([
      check('types', 'npm run types'),
      check('lint', 'biome check .'),
      check('unused code', 'knip'),
      runTests('unit tests', '', scratch),
      // Builds what the flow tests need. Errors are ignored here, because the flow tests repeat a failed build and
      // report its error.
      ...[buildWallet, buildPhoneBundles, buildNativeProjects].map((build) => build().catch(() => {})),
    ]);
    await runTests('flows', '--config e2e/vitest.config.ts', scratch);
  } finally {
    rmSync(scratch, { recursive: true, force: true });
  }
  console.log(`\n${total.passed} passed, ${total.failed} failed`);
  process.exitCode = total.failed ? 1 : 0;
}
