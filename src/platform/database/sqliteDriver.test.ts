/*
 * Passes chunks of text through SQLite files and checks what is left after reopening, damage,
 * replacement and a full disk. The first three tests share one temporary folder, each under its
 * own file name. The last one gives the driver a fake database in memory, whose free space the
 * test sets. Chunks are appended only after a `read` of the file, because `read` opens the
 * database that later writes use.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { createNodeFiles } from './nodeFiles';
import { createSqliteDriver } from './sqliteDriver';

const folder = mkdtempSync(join(tmpdir(), 'pelora-files-'));
const files = createNodeFiles(folder);
afterAll(() => {
  files.close();
  rmSync(folder, { recursive: true });
});

test('the chunks of a file are still there when the file is opened again', async () => {
  expect(await files.read('new')).toEqual([]);
  files.append('new', 'replaced');
  files.replace('new', ['first', 'second']);
  files.append('new', `quotes ' and " and more`);
  files.close();
  expect(await files.read('new')).toEqual(['first', 'second', `quotes ' and " and more`]);
});

test("the error for a damaged file names the file, which isn't changed", async () => {
  const path = join(folder, 'damaged');
  // Text without SQLite's file header makes reading fail. An empty file would instead pass as a
  // new database.
  writeFileSync(path, 'This was a database once. '.repeat(1000));
  const before = readFileSync(path);
  await expect(files.read('damaged')).rejects.toThrow("The wallet's file damaged cannot be read");
  expect(readFileSync(path)).toEqual(before);
});

test('no byte of a replaced chunk stays on the disk', async () => {
  await files.read('erased');
  // The name prefix also catches the write-ahead log beside the database, and latin1 turns each
  // byte into one character.
  const bytes = () =>
    readdirSync(folder)
      .filter((name) => name.startsWith('erased'))
      .map((name) => readFileSync(join(folder, name), 'latin1'))
      .join();
  for (let count = 0; count < 50; count++) files.append('erased', `Ana ${'x'.repeat(count * 200)}`);
  // Proves that the search finds text that is there, so the checks after `replace` mean something.
  expect(bytes()).toContain('Ana');
  files.replace('erased', ['nothing']);
  expect(bytes()).not.toContain('Ana');
  expect(bytes()).not.toContain('xxxx');
});

test("changes that didn't fit on the disk are later stored together or not at all", async () => {
  let room = 0;
  let texts: { text: string }[] = [];
  const heard: boolean[] = [];
  const full = createSqliteDriver(
    () => ({
      execSync() {},
      getAllSync: <Row>() => texts as Row[],
      runSync(_source, text = '') {
        if (room-- <= 0) throw new Error('database or disk is full');
        texts.push({ text });
      },
      withTransactionSync(task) {
        const before = [...texts];
        try {
          task();
        } catch (error) {
          // The inserts changed `texts` itself, so a rollback needs the copy.
          texts = before;
          throw error;
        }
      },
    }),
    () => {},
    (isStored) => heard.push(isStored),
  );
  await full.read('file');
  // With no room, this append fails and reports false. The next one only joins the queue, without
  // a report.
  full.append('file', 'a payment');
  full.append('file', 'taken back');
  // With room for 1, the second insert fails and the first is rolled back, which reports false
  // again. With room for 2, both are stored and true is reported.
  for (const [left, stored] of [
    [1, []],
    [2, ['a payment', 'taken back']],
  ] as const) {
    room = left;
    await full.flush().catch(() => {});
    expect(texts, `with room for ${left} texts`).toEqual(stored.map((text) => ({ text })));
  }
  expect(heard).toEqual([false, false, true]);
});
