/*
 * Tests how several processes that run `setUp` in one checkout share a single installation of the
 * packages. Each test creates its own temporary checkout, whose `bin/npm` is a script that the
 * test controls through files. The script appends `begins` to `log`, waits until `fetched` exists,
 * and then appends `ends`. So a test can hold an installation open, start or stop commands
 * meanwhile, and read from `log` how many installations began and finished.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { copyFileSync, cpSync, existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { expect, onTestFinished, test, vi } from 'vitest';

const root = fileURLToPath(new URL('..', import.meta.url));

/** Replaces npm. Like the real one, it doesn't end when it is interrupted. Installs until the file `fetched` exists. */
const NPM = `#!${process.execPath}
const { appendFileSync, existsSync, mkdirSync, writeFileSync } = require('node:fs');
if (process.argv[2] === 'ci') {
  process.on('SIGINT', () => {});
  appendFileSync('log', 'begins ');
  const timer = setInterval(() => {
    // Ends when the test has deleted the checkout, or was interrupted.
    if (!existsSync('log') || process.uptime() > 120) process.exit();
    if (!existsSync('fetched')) return;
    clearInterval(timer);
    appendFileSync('log', 'ends ');
    mkdirSync('node_modules', { recursive: true });
    writeFileSync('node_modules/.package-lock.json', '{ "packages": {} }');
  }, 100);
}
`;

/** Creates a checkout without packages. */
function createCheckout() {
  const folder = mkdtempSync(join(tmpdir(), 'pelora-setup-'));
  onTestFinished(() => rmSync(folder, { recursive: true, maxRetries: 5 }));
  cpSync(join(root, 'scripts'), join(folder, 'scripts'), { recursive: true });
  copyFileSync(join(root, '.env.example'), join(folder, '.env.example'));
  writeFileSync(join(folder, 'package-lock.json'), '{ "packages": {} }');
  mkdirSync(join(folder, 'bin'));
  writeFileSync(join(folder, 'bin/npm'), NPM, { mode: 0o755 });

  const log = join(folder, 'log');
  return {
    // The file stays, so each later installation in this checkout also finishes, at its first look
    // after at most about 100 ms.
    finishInstallation: () => writeFileSync(join(folder, 'fetched'), ''),
    /** Returns what all installations have done. */
    readLog: () => (existsSync(log) ? readFileSync(log, 'utf8').trim() : ''),
    /** Prepares the checkout as each npm command does. */
    setUp() {
      const code = "import('./scripts/setup.mjs').then(({ setUp }) => setUp())";
      // The checkout's `bin` comes first in the path, so that `npm` means the replacement and not
      // the real one.
      const env = { ...process.env, PATH: `${join(folder, 'bin')}:${process.env.PATH}` };
      const command = spawn(process.execPath, ['-e', code], { cwd: folder, env });
      let output = '';
      for (const stream of [command.stdout, command.stderr]) stream.on('data', (text) => (output += text));
      // `ended` resolves with the exit code, or with the signal's name if a signal ended the
      // process, because the code is null then. It waits for `close`, so the output is complete by
      // then.
      return {
        readOutput: () => output,
        stop: (signal: 'SIGINT' | 'SIGKILL') => command.kill(signal),
        ended: once(command, 'close').then(([code, signal]) => code ?? signal),
      };
    },
  };
}

/** Windows can't run the script that replaces npm. */
const testOnUnix = test.skipIf(process.platform === 'win32');

testOnUnix('of two commands that start at once, one installs the packages, and the other waits for it', async () => {
  const { finishInstallation, readLog, setUp } = createCheckout();
  const commands = [setUp(), setUp()];
  // Either process may come first, so the outputs are sorted. Both must have printed before the
  // installation may finish, otherwise the second command might find nothing to wait for.
  await vi.waitFor(() =>
    expect(commands.map(({ readOutput }) => readOutput()).sort()).toEqual([
      'Installing packages\n',
      'Waiting until another command has installed the packages\n',
    ]),
  );
  finishInstallation();
  expect(await Promise.all(commands.map(({ ended }) => ended))).toEqual([0, 0]);
  expect(readLog()).toBe('begins ends');
});

testOnUnix('Ctrl+C ends the installation at once, and the next command installs the packages', async () => {
  const { finishInstallation, readLog, setUp } = createCheckout();
  const { stop, ended } = setUp();
  // The replaced npm ignores SIGINT before it writes `begins`, so from here on the signal can't
  // end it.
  await vi.waitFor(() => expect(readLog()).toBe('begins'));
  stop('SIGINT');
  expect(await ended).toBe('SIGINT');
  finishInstallation();
  const next = setUp();
  expect(await next.ended).toBe(0);
  expect(next.readOutput()).toBe('Installing packages\n');
  // An interrupted installation that went on would find `fetched` too and add a second `ends`.
  expect(readLog()).toBe('begins begins ends');
});

testOnUnix('the lock of a command that was killed delays the next command only for some seconds', async () => {
  const { finishInstallation, readLog, setUp } = createCheckout();
  const { stop, ended } = setUp();
  await vi.waitFor(() => expect(readLog()).toBe('begins'));
  stop('SIGKILL');
  await ended;
  const next = setUp();
  // Only looks for a part of the output, because the command may print that it waits before it
  // installs.
  await vi.waitFor(() => expect(next.readOutput()).toContain('Installing packages'));
  finishInstallation();
  expect(await next.ended).toBe(0);
});
