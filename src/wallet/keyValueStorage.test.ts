/*
 * Checks which value is read for absent, empty or unparsable entries, and how often failing writes
 * warn the user. A full device is simulated by replacing the `put` of IndexedDB. The tests restore
 * the real one before their last expectation, so that a failure doesn't spoil later tests.
 */
import { beforeEach, expect, test } from 'vitest';
import { answerDialog, currentDialog } from '@/platform/pendingDialogs';
import { get, json, set, setJSON } from './keyValueStorage';

// A successful write shows that the device has room, whatever the previous test did.
beforeEach(() => set('entry', 'text'));

// 'abc' makes the parser throw and '' is never parsed, so both give the default. The text 'null'
// is valid JSON and wins over the default.
test.each([
  ['abc', 'default'],
  ['', 'default'],
  ['null', null],
  ['false', false],
])('the stored text %j is read as the JSON value %j', async (text, value) => {
  await set('entry', text);
  expect(await json('entry', 'default')).toBe(value);
});

test('an absent or empty entry returns the default', async () => {
  const fallback = { shouldShow: false, code: '' };
  expect(await json('absent', fallback)).toBe(fallback);
  await set('empty', '');
  expect(await get('empty', 'USD')).toBe('USD');
  expect(await get('empty')).toBe(null);
});

test('stored values can be read as text and as JSON', async () => {
  await setJSON('record', { shouldShow: true });
  expect(await json('record')).toEqual({ shouldShow: true });
  // Without a value, the text 'null' is stored, whereas `set` without a value removes the entry.
  await setJSON('record');
  expect(await get('record')).toBe('null');
});

test('a full device causes one warning, and another one if it is full again later', async () => {
  const put = IDBObjectStore.prototype.put;
  const tell = async (isFull: boolean) => {
    IDBObjectStore.prototype.put = isFull ? refuse : put;
    await set('entry', 'text').catch(() => {});
    const dialog = currentDialog();
    // A dialog left open would be counted again after the next write.
    if (dialog) answerDialog(dialog, 0);
    return dialog !== null;
  };
  const told = [];
  for (const isFull of [true, true, false, true]) told.push(await tell(isFull));
  IDBObjectStore.prototype.put = put;
  // The second failure is silent because the user knows already; the success in between makes the
  // fourth write warn again.
  expect(told).toEqual([true, false, false, true]);
});

test("a successful write that began before the device was full doesn't cause a second warning", async () => {
  await set('before', 'text');
  const put = IDBObjectStore.prototype.put;
  // The first call still stores its value, but makes all later ones fail.
  IDBObjectStore.prototype.put = function (...given) {
    IDBObjectStore.prototype.put = refuse;
    return put.apply(this, given);
  };
  const told = [];
  // 'second' has raised `lastWrite` before 'first' succeeds, so that success doesn't count as new
  // room and the failure of 'third' stays silent.
  await Promise.allSettled([set('first', 'text'), set('second', 'text')]);
  await set('third', 'text').catch(() => {});
  for (let dialog = currentDialog(); dialog; dialog = currentDialog()) told.push(answerDialog(dialog, 0));
  IDBObjectStore.prototype.put = put;
  expect(told).toHaveLength(1);
});

function refuse(): never {
  throw new DOMException('No room', 'QuotaExceededError');
}
