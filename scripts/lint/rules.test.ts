import { spawnSync } from 'node:child_process';
import { copyFileSync, cpSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { expect, onTestFinished, test } from 'vitest';

const root = fileURLToPath(new URL('../..', import.meta.url));
const biome = join(root, 'node_modules/@biomejs/biome/bin/biome');

/** For each rule, code that must fail, and a part of the linter's message. */
const FORBIDDEN = {
  promises: ['async function save() {}\nsave();', 'A "floating" Promise was found'],
  spreads: ['export const fee = { ...{ from: 1, to: 2 }, token: 3 };', 'Spreading an object literal'],
  pairs: ['const [one, two] = [Date.now(), 2];\nexport { one, two };', 'Declare each value on its own'],
  triples: ['let [one, two, three] = [1, 2, 3];\nexport { one, two, three };', 'Declare each value on its own'],
  timers: ['setTimeout(console.log, 5, 1);', 'Pass a closure'],
  effects: [
    [
      "import { useEffect } from 'react';",
      'export function useSaved(amount: number, save: (amount: number) => void) {',
      '  useEffect(() => save(amount), [save]);',
      '}',
    ].join('\n'),
    'does not specify its dependency on amount',
  ],
} as const;

test('the linter reports each habit that has hidden faults in this code', () => {
  const folder = mkdtempSync(join(tmpdir(), 'pelora-lint-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  for (const file of ['biome.json', '.gitignore']) copyFileSync(join(root, file), join(folder, file));
  cpSync(join(root, 'scripts/lint'), join(folder, 'scripts/lint'), { recursive: true });
  for (const [name, [code]] of Object.entries(FORBIDDEN)) writeFileSync(join(folder, `${name}.ts`), `${code}\n`);

  const { stdout } = spawnSync(process.execPath, [biome, 'lint', '--reporter=json', '--diagnostic-level=error'], {
    cwd: folder,
    encoding: 'utf8',
  });
  const found: { message: string; location: { path: string } }[] = JSON.parse(stdout).diagnostics;
  const messages = Object.fromEntries(found.map(({ message, location }) => [location.path, message]));
  expect(messages).toEqual(
    Object.fromEntries(
      Object.entries(FORBIDDEN).map(([name, [, message]]) => [`${name}.ts`, expect.stringContaining(message)]),
    ),
  );
});
