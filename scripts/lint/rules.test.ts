/*
 * Runs the project's own lint and Babel setup on small pieces of bad code and checks that they
 * object. The first test lints a temporary copy of the setup, with one file for each entry of
 * FORBIDDEN, and compares the messages by file path. The second gives Babel the same component
 * twice, as a production and as a development build. Both use the packages installed in the
 * repository's root.
 */
import { spawnSync } from 'node:child_process';
import { copyFileSync, cpSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { expect, onTestFinished, test } from 'vitest';

/** Babel comes with Expo, which brings no types for it. */
const babel: { transformSync(code: string, options: object): { code: string } } = createRequire(import.meta.url)(
  '@babel/core',
);
const root = fileURLToPath(new URL('../..', import.meta.url));
const biome = join(root, 'node_modules/@biomejs/biome/bin/biome');

/** For each rule, code that must fail, and a part of the linter's message. */
const FORBIDDEN = {
  promises: {
    code: 'async function save() {}\nsave();',
    message: 'A "floating" Promise was found',
  },
  spreads: {
    code: 'export const fee = { ...{ from: 1, to: 2 }, token: 3 };',
    message: 'Spreading an object literal',
  },
  pairs: {
    code: 'const [one, two] = [Date.now(), 2];\nexport { one, two };',
    message: 'Declare each value on its own',
  },
  triples: {
    code: 'let [one, two, three] = [1, 2, 3];\nexport { one, two, three };',
    message: 'Declare each value on its own',
  },
  timers: {
    code: 'setTimeout(console.log, 5, 1);',
    message: 'Pass a closure',
  },
  locators: {
    code: "await page.getByText('Sent');",
    message: 'This checks nothing',
  },
  steps: {
    code: "see(page, 'Sent');",
    message: 'Await this step',
  },
  clicks: {
    code: "page.getByTestId('send').click();",
    message: 'Await this step',
  },
  events: {
    code: "import { memo, useEffectEvent } from 'react';\nexport { memo, useEffectEvent };",
    message: 'useEffectEvent keeps the values of the first render',
  },
  effects: {
    code: [
      "import { useEffect } from 'react';",
      'export function useSaved(amount: number, save: (amount: number) => void) {',
      '  useEffect(() => save(amount), [save]);',
      '}',
    ].join('\n'),
    message: 'does not specify its dependency on amount',
  },
};

test('the linter reports each habit that has hidden faults in this code', () => {
  const folder = mkdtempSync(join(tmpdir(), 'pelora-lint-'));
  // Registered before anything is copied, so that the folder is removed even if a later step
  // throws.
  onTestFinished(() => rmSync(folder, { recursive: true }));
  for (const file of ['biome.json', '.gitignore']) copyFileSync(join(root, file), join(folder, file));
  cpSync(join(root, 'scripts/lint'), join(folder, 'scripts/lint'), { recursive: true });
  // Some rules are only for the flows in e2e.
  mkdirSync(join(folder, 'e2e'));
  // The file name leads back to the rule: `promises` becomes e2e/promises.ts, the key that the
  // assertion expects.
  for (const [name, { code }] of Object.entries(FORBIDDEN)) writeFileSync(join(folder, `e2e/${name}.ts`), `${code}\n`);

  // Runs in the copied folder, so that paths are reported relative to it, such as e2e/timers.ts.
  // The exit status isn't checked, because errors are the expected outcome.
  const { stdout } = spawnSync(process.execPath, [biome, 'lint', '--reporter=json', '--diagnostic-level=error'], {
    cwd: folder,
    encoding: 'utf8',
  });
  const found: { message: string; location: { path: string } }[] = JSON.parse(stdout).diagnostics;
  // Keeps one message for each path, the last if a file has several. A file without an error has
  // no key, and an error in a copied script adds one; either makes the comparison fail.
  const messages = Object.fromEntries(found.map(({ message, location }) => [location.path, message]));
  expect(messages).toEqual(
    Object.fromEntries(
      Object.entries(FORBIDDEN).map(([name, { message }]) => [`e2e/${name}.ts`, expect.stringContaining(message)]),
    ),
  );
});

test("a build fails if React Compiler can't compile a component, and the development server goes on", () => {
  // Changing a ref during rendering breaks the rules of React, so the compiler refuses this
  // component.
  const code = [
    "import { useRef } from 'react';",
    'export function Count() {',
    '  const renders = useRef(0);',
    '  renders.current++;',
    '  return renders.current;',
    '}',
  ].join('\n');
  const build = (isDev: boolean) =>
    babel.transformSync(code, {
      cwd: root,
      filename: join(root, 'src/Count.js'),
      // What Metro tells the configuration about a build.
      caller: { name: 'metro', platform: 'web', isDev, supportsReactCompiler: true },
    });
  expect(() => build(false)).toThrow('Cannot access refs during render');
  expect(build(true).code).toContain('Count');
});
