/*
 * Checks the phones' scripts against the installed Hermes: the list of built-in names must belong
 * to its version, and its compiler must accept the script of each system. The scripts must have
 * been built before.
 */
import { execFile } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { promisify } from 'node:util';
import { expect, test } from 'vitest';
import compiler from '../../node_modules/hermes-compiler/package.json';
import { bundleOf } from './bundle';
import { engineVersion } from './engine/world';
import { SYSTEMS } from './harness';

test('the built-in names in names.txt are those of the installed version of Hermes', () => {
  const advice = 'React Native contains another version of Hermes. engine/world.ts says how to update names.txt.';
  expect(engineVersion, advice).toBe(compiler.version);
});

const FOLDERS: Partial<Record<NodeJS.Platform, string>> = { darwin: 'osx-bin', win32: 'win64-bin' };

test.concurrent.for(SYSTEMS)('Hermes compiles the script for %s', async (os) => {
  // Platforms without an entry in `FOLDERS` use the Linux compiler.
  const folder = FOLDERS[process.platform] ?? 'linux64-bin';
  const hermesc = fileURLToPath(
    new URL(`../../node_modules/hermes-compiler/hermesc/${folder}/hermesc`, import.meta.url),
  );
  const scratch = mkdtempSync(join(tmpdir(), 'pelora-compiled-'));
  try {
    // The promise rejects if the compiler exits with an error, which fails the test. The compiled
    // file itself isn't examined.
    await promisify(execFile)(hermesc, ['-O0', '-w', '-emit-binary', '-out', join(scratch, os), bundleOf(os)]);
  } finally {
    rmSync(scratch, { recursive: true });
  }
});
