/*
 * Runs the database against files in memory and checks records, queries, listeners, write blocks,
 * migrations and the stored text. Before each test, `files` and `db` are replaced and the same two
 * assets and two balances are saved, so the expected values in the tests build on these. `reopen`
 * reads the current `files` again before it opens the database. Tests use it to compare what the
 * open database shows with what was really stored.
 */
import { beforeEach, expect, expectTypeOf, test, vi } from 'vitest';
import {
  type Collection,
  type Database,
  type DatabaseDescriptor,
  type Migration,
  optional,
  type Records,
  type RecordType,
  text,
} from '.';
import { withChecksum, withoutChecksum } from './checksum';
import { eraseDatabase, openDatabase, readDatabaseFiles, rewriteDatabase } from './files';
import { createMemoryFiles } from './memoryFiles';
import type { Checked, Values } from './queryTypes';
import { joinSections } from './sections';

/**
 * Together the types cover a default value, an optional field, lists, a link with its backlinks, a
 * computed property and a type without a primary key. `as const` keeps the names as literal types.
 * Without it, the compiler couldn't check field names and queries against the schema.
 */
const Schemas = [
  {
    name: 'Asset',
    primaryKey: 'id',
    fields: { id: 'text', name: 'text', balances: { backlinks: 'Balance', of: 'asset' } },
    accessors: { isKnown: ({ name }: { name: string }) => name !== '?' },
  },
  {
    name: 'Balance',
    primaryKey: 'id',
    fields: {
      id: 'text',
      value: text('0'),
      note: optional('text'),
      labels: { list: 'text' },
      asset: { link: 'Asset' },
      parts: { list: 'Part' },
    },
  },
  { name: 'Part', fields: { amount: 'int' } },
] as const satisfies readonly RecordType[];
interface Schema extends Records<typeof Schemas> {}
const descriptor = { Schemas, SchemaRef: 'Balance', path: 'test', schemaVersion: 1 } satisfies DatabaseDescriptor<
  typeof Schemas
>;

let files = createMemoryFiles();
/**
 * `changes` replaces parts of the descriptor, for example `schemaVersion: 3` to make a migration
 * necessary. `files` is read at the time of the call, so a test can put other files in its place
 * first.
 */
const reopen = async (changes: { schemaVersion?: number } = {}, migrate?: Migration<Schema>) => {
  await readDatabaseFiles(['test'], files);
  return openDatabase({ ...descriptor, ...changes }, migrate);
};

let db: Database<Schema>;
// T-1 leaves out `value` and `note`, so it shows the defaults. T-2 has the value 7 and creates
// asset 2 through the nested object, without a `save` of its own. The name of asset 2 makes
// `isKnown` false.
beforeEach(async () => {
  files = createMemoryFiles();
  db = await reopen();
  db.write(() => {
    const asset = db.save('Asset', { id: '1', name: 'Tron' });
    db.save('Balance', { id: 'T-1', asset, labels: ['new'], parts: [{ amount: 1 }, { amount: 2 }] });
    db.save('Balance', { id: 'T-2', value: '7', asset: { id: '2', name: '?' } });
  });
});

/** Returns the database, and the same one after its file was opened again, for `for` loops with a label for each. */
const nowAndReopened = async () => Object.entries({ 'the open database': db, 'after a restart': await reopen() });

test('a record has its links, lists, backlinks, getters and default values, also after the database was opened again', async () => {
  for (const [label, database] of await nowAndReopened()) {
    const balance = database.objectForKey('Balance', 'T-1');
    const parts = [{ amount: 1 }, { amount: 2 }];
    expect(balance, label).toMatchObject({ value: '0', note: null, labels: ['new'], parts });
    expect(balance?.asset, label).toMatchObject({ name: 'Tron', isKnown: true });
    // The asset was saved before the balance that links to it. Its `balances` must therefore be
    // found through the link and not from anything given to `save`.
    expect(balance?.asset?.balances, label).toEqual([balance]);
  }
});

test("saving an existing record keeps the fields that aren't given, and links show the latest state", () => {
  const before = db.objectForKey('Balance', 'T-2');
  db.write(() => {
    db.save('Balance', { id: 'T-2', note: 'new' });
    db.save('Asset', { id: '2', name: 'Bitcoin' });
  });
  expect(db.objectForKey('Balance', 'T-2')).toMatchObject({ value: '7', note: 'new' });
  // `before` was fetched before the write block. Its own fields keep their old state, so `note` is
  // still null, but its link is followed when it is read and leads to the new name.
  expect(before?.note).toBeNull();
  expect(before?.asset?.name).toBe('Bitcoin');
});

test("the compiler refuses names and values that the schema doesn't allow, and each of them would fail or find nothing", () => {
  const balances = db.objects('Balance');
  const found = balances.records.length;
  // Makes sure that there is something to find. Otherwise the lengths of 0 below would prove
  // nothing.
  expect(found).toBe(2);
  // @ts-expect-error: there is no such record type.
  expect(() => db.objectForKey('Balnce', 'T-1')).toThrow('no record type Balnce');
  // @ts-expect-error: an asset isn't a balance.
  expect((db.objectForKey('Asset', '1') satisfies Schema['Balance'] | undefined)?.value).toBeUndefined();
  // @ts-expect-error: there is no such field.
  expect(db.write(() => db.save('Balance', { id: 'T-2', reserved: '1' }))).not.toHaveProperty('reserved');
  // @ts-expect-error: the value is a text.
  expect(() => db.write(() => db.save('Balance', { id: 'T-2', value: 1 }))).toThrow('must be of type text');
  const balance = db.write(() => db.save('Balance', { id: 'T-2' }));
  // @ts-expect-error: there is no such field.
  expect(db.write(() => db.update(balance, { reserved: '1' }))).not.toHaveProperty('reserved');
  // @ts-expect-error: the value is a text.
  expect(db.objectsWith('Balance', 'value', 7).length).toBe(0);
  // @ts-expect-error: there is no such field.
  expect(() => balances.sorted('valeu').records).toThrow('no field valeu');
  // @ts-expect-error: there is no such field.
  expect(() => balances.filtered('valeu == $0', '7').records).toThrow('no field valeu');
  // @ts-expect-error: the value is a text.
  expect(balances.filtered('value == $0', 7).length).toBe(0);
  // @ts-expect-error: the value is missing.
  expect(balances.filtered('value == $0').length).toBe(0);
  // @ts-expect-error: the constant isn't a text.
  expect(balances.filtered('value == 7').length).toBe(0);

  // For a faulty query, `Checked` becomes a message instead of the query's own type. The query
  // then doesn't fit the parameter, and the compiler's error contains the message.
  type Fault<Query extends string> = Checked<Schema['Balance'], Query>;
  expectTypeOf<Fault<'valeu == $0'>>().toEqualTypeOf<'There is no field valeu'>();
  expectTypeOf<
    Fault<'value == $0 AND (note == null OR asset.nmae IN $1)'>
  >().toEqualTypeOf<'There is no field asset.nmae'>();
  expectTypeOf<Fault<'value == 7'>>().toEqualTypeOf<"value can't be 7">();
  expectTypeOf<Fault<string>>().toEqualTypeOf<'A query is a literal such as "id == $0"'>();
  // The placeholders are out of order, and $2 appears twice. `note` would accept null for it but
  // `value` wouldn't, so string remains. $1 follows IN and needs a list, which may contain null
  // because a balance can be without an asset.
  type Query = '(value > $0 OR note ==[c] $2) AND asset.name IN $1 AND value == $2';
  expectTypeOf<Values<Schema['Balance'], Query>>().toEqualTypeOf<[string, readonly (string | null)[], string]>();
});

test.each([
  ['a mandatory field that is missing', { id: '3' }, 'Asset.name is missing'],
  ['a wrong type', { id: '3', name: 5 }, 'Asset.name must be of type text'],
])('%s undoes the whole write block', async (_name, data, message) => {
  const change = () =>
    db.write(() => {
      // The deletion and the change of name are valid and come before the failing `save`, so there
      // is something to undo. The checks after a restart show that neither has reached the file.
      db.delete(db.objects('Balance').filtered('id == $0', 'T-1'));
      db.save('Asset', { id: '1', name: 'changed' });
      db.save('Asset', data as { id: string });
    });
  expect(change).toThrow(message);
  for (const [label, database] of await nowAndReopened()) {
    expect(database.objects('Balance').records, label).toMatchObject([{ id: 'T-1' }, { id: 'T-2' }]);
    expect(database.objectForKey('Asset', '1')?.name, label).toBe('Tron');
  }
});

test('collections are live, and listeners receive the positions of changes', async () => {
  const heard: unknown[] = [];
  const sorted = db.objects('Balance').sorted('id', true);
  const remove = db.addListener(sorted, ({ length }, changes) => heard.push({ length, ...changes }));
  // Gives the listener its turn before the next write. It is called once at the beginning with no
  // changes, and then once for the whole block of three changes.
  await Promise.resolve();
  db.write(() => {
    db.save('Balance', { id: 'T-3' });
    db.save('Balance', { id: 'T-1', value: '1' });
    db.delete(db.objects('Balance').filtered('id == $0', 'T-2'));
  });
  await Promise.resolve();
  db.write(() => db.save('Asset', { id: '9', name: 'another type' }));
  await Promise.resolve();
  remove();
  db.write(() => db.save('Balance', { id: 'T-4' }));
  await Promise.resolve();
  // In descending order, the list changes from T-2, T-1 to T-3, T-1. T-3 is inserted at 0 and T-1
  // is modified at 1, both counted in the new list, while T-2 is deleted at 0 of the old one. The
  // asset and T-4 add no entry: one is of another type, the other came after `remove`.
  expect(heard).toEqual([
    { length: 2, insertions: [], modifications: [], deletions: [] },
    { length: 2, insertions: [0], modifications: [1], deletions: [0] },
  ]);
  expect(sorted.records.map(({ id }) => id)).toEqual(['T-4', 'T-3', 'T-1']);
});

test("looking up records by a field's value works after changes, deletions and failed write blocks, in the records' order", () => {
  const held = (value: string) => db.objectsWith('Balance', 'value', value).records.map(({ id }) => id);
  const noted = () => db.objectsWithAny('Balance', 'note').records.map(({ id }) => id);
  expect(held('0')).toEqual(['T-1']);
  expect(held('7')).toEqual(['T-2']);
  expect(held('8')).toEqual([]);
  expect(noted()).toEqual([]);
  db.write(() => {
    db.save('Balance', { id: 'T-3' });
    db.save('Balance', { id: 'T-4' });
    db.save('Balance', { id: 'T-1', note: 'stays in its place' });
    db.delete(db.objects('Balance').filtered('id == $0', 'T-3'));
  });
  expect(held('0')).toEqual(['T-1', 'T-4']);
  expect(noted()).toEqual(['T-1']);
  const failing = () =>
    db.write(() => {
      // Removes the records from the lookup by value before the block fails, so the lookup has to
      // be restored together with the records.
      db.delete(db.objects('Balance'));
      throw new Error('refused');
    });
  expect(failing).toThrow('refused');
  expect(held('0')).toEqual(['T-1', 'T-4']);
  db.write(() => db.save('Balance', { id: 'T-2', value: '0' }));
  // T-2 received this value last but stands between the others, because the order is that of the
  // records and not that in which they got the value.
  expect(held('0')).toEqual(['T-1', 'T-2', 'T-4']);
  expect(held('7')).toEqual([]);
});

test('`highest` returns the same records as the start of a list in descending order, even if values are equal', () => {
  db.write(() => {
    // The digits contain 9 once and 7 three times. For a count of 3, the result is 9 and the first
    // two sevens, so the limit cuts through equal values. 0 and 20 test an empty result and a
    // limit above the number of matches.
    for (const amount of '352951425477471') db.save('Part', { amount: Number(amount) });
  });
  const all = db.objects('Part');
  for (const count of [0, 1, 3, 20]) {
    const sorted = all.filtered('amount != $0', 5).sorted('amount', true).slice(0, count);
    // `indexOf` compares objects, not amounts. A wrong choice among equal sevens would therefore
    // give another position or -1.
    const places = all.highest('amount', count, 'amount != $0', 5).map((record) => sorted.indexOf(record));
    expect(places, `the highest ${count}`).toEqual([...sorted.keys()]);
  }
});

test('a write block inside another one can fail alone', () => {
  db.write(() => {
    db.save('Balance', { id: 'T-1', value: 'outer' });
    expect(() =>
      db.write(() => {
        db.save('Balance', { id: 'T-1', value: 'inner' });
        db.delete(db.objects('Balance'));
        throw new Error('inner');
      }),
    ).toThrow('inner');
  });
  // The inner error is caught inside the outer block, which then completes. T-1 goes back to the
  // value from before the inner block, not to the one from before the outer block.
  expect(db.objects('Balance').records.map(({ value }) => value)).toEqual(['outer', '7']);
});

test('a listener is called when records change their order', async () => {
  const heard: unknown[] = [];
  db.addListener(db.objects('Balance').sorted('value'), (_, changes) => heard.push(changes));
  await Promise.resolve();
  db.write(() => db.save('Balance', { id: 'T-1', value: '9' }));
  await Promise.resolve();
  // The order changes from T-1, T-2 to T-2, T-1, as 9 now follows 7. T-2 itself is unchanged but
  // is reported too, because after a change of order the whole list counts as deleted and
  // inserted. `heard[0]` is the call at the beginning.
  expect(heard[1]).toEqual({ insertions: [0, 1], modifications: [], deletions: [0, 1] });
});

test('a file that was changed often is written again as a whole, with all its records', async () => {
  const note = 'x'.repeat(10_000);
  const written = vi.spyOn(files, 'replace');
  for (let count = 0; count < 150; count++) db.write(() => db.save('Balance', { id: 'T-2', note: `${note}${count}` }));
  // The notes add up to about 1.5 million characters, of which only the last 10,000 are still
  // needed. Exactly one `replace` shows that the file is cleaned up, but not with every write.
  expect(written).toHaveBeenCalledTimes(1);
  for (const [label, database] of await nowAndReopened()) {
    expect(database.objects('Balance').records, label).toMatchObject([{ id: 'T-1' }, { note: `${note}149` }]);
  }
});

test('a large file is stored in several chunks, and a file that an earlier version stored in one chunk is split', async () => {
  const note = 'x'.repeat(2_000);
  db.write(() => {
    for (let number = 0; number < 2_000; number++) db.save('Balance', { id: `L-${number}`, note: `${number}${note}` });
  });
  rewriteDatabase('test');
  const texts = await files.read('test');
  expect(texts.length).toBe(5);
  // Imitates the file of an earlier version by joining the five chunks into one with a valid
  // checksum.
  files.replace('test', [withChecksum(joinSections(texts.map(withoutChecksum)))]);
  // The first opening splits the single chunk. The second finds the file already split and must
  // leave it the same.
  for (const start of ['first', 'second']) {
    db = await reopen();
    expect(db.objects('Balance').length, start).toBe(2_002);
    expect(await files.read('test'), start).toEqual(texts);
  }
  db.write(() => db.save('Balance', { id: 'T-3' }));
  // A small write adds one chunk at the end and leaves the five large ones as they were.
  expect((await files.read('test')).slice(0, -1)).toEqual(texts);
});

test('an erased file contains no records, whether its database was open or not, and a rewritten file no deleted ones', async () => {
  db.write(() => db.save('Balance', { id: 'T-3', note: 'secret' }));
  db.write(() => db.delete(db.objects('Balance').filtered('id == $0', 'T-3')));
  const stored = async () => (await files.read('test')).join();
  // Deleting a record doesn't remove its text from the file. That takes `rewriteDatabase`.
  expect(await stored()).toContain('secret');
  rewriteDatabase('test');
  expect(await stored()).not.toContain('secret');
  expect((await reopen()).objects('Balance').length).toBe(2);

  // `reopen` leaves an open database behind, while `readDatabaseFiles` alone only loads the file.
  // In the second case there is no database to ask, hence the `?? 0` below.
  for (const [state, open] of Object.entries({ open: reopen, closed: () => readDatabaseFiles(['test'], files) })) {
    const opened = await open();
    eraseDatabase('test');
    expect(await stored(), state).not.toContain('Tron');
    expect(opened?.objects('Asset').length ?? 0, state).toBe(0);
    db = await reopen();
    expect(db.objects('Asset').length, state).toBe(0);
    // Saves the name again, so that the second round also has something to erase.
    db.write(() => db.save('Asset', { id: '1', name: 'Tron' }));
  }
});

test('a chunk that was truncated or changed is reported, and a chunk without a checksum can still be read', async () => {
  const [whole = ''] = await files.read('test').then((texts) => texts.slice(-1));
  const replace = (text: string) => {
    files = createMemoryFiles();
    files.replace('test', [text]);
    return reopen();
  };
  // Without its first line, the chunk no longer starts with the mark of a checksum, so
  // `withoutChecksum` returns it unchecked.
  const old = `1\n\n${whole.slice(whole.indexOf('\n') + 1)}`;
  expect((await replace(old)).objects('Balance').length).toBe(2);
  const report = 'Nothing in it has been changed';
  await expect(replace(whole.slice(0, -3)), 'a truncated chunk').rejects.toThrow(report);
  await expect(replace(whole.replace('Tron', 'Trxn')), 'a changed name').rejects.toThrow(report);
  // Like the changed name, this leaves the length the same and the text well formed, so the
  // checksum has to detect it.
  await expect(replace(whole.replace('"7"', '"1"')), 'a changed amount').rejects.toThrow(report);
});

type Balances = Collection<Schema['Balance']>;

// The first query must treat its value as plain text: if the quote and `OR true` were parsed, both
// balances would match. In the third, T-1 matches through Tron and T-2 because 7 is greater than
// 5. `find` is a function because `db` doesn't exist yet when this table is built.
test.each<[title: string, find: (all: Balances) => Balances, ids: readonly string[]]>([
  ['a value that looks like a part of the query', (all) => all.filtered('id == $0', "T' OR true"), []],
  ['a list of values', (all) => all.filtered('id IN $0', ['T-2', 'T-3']), ['T-2']],
  [
    'the field of a linked record, in upper or lower case',
    (all) => all.filtered('asset.name BEGINSWITH[c] $0 OR value > $1', 'tr', '5'),
    ['T-1', 'T-2'],
  ],
  [
    'groups of conditions',
    (all) => all.filtered('note == $0 AND (value == $1 OR value == $2)', null, '7', '8'),
    ['T-2'],
  ],
  ['a constant', (all) => all.filtered('note != null'), []],
  ['a computed property', (all) => all.filtered('asset.isKnown == false'), ['T-2']],
])('a query with %s finds the right records', (_title, find, ids) => {
  expect(find(db.objects('Balance')).records.map(({ id }) => id)).toEqual(ids);
});

test('a migration runs once, and leaves the file as it was if it fails', async () => {
  const failing = reopen({ schemaVersion: 3 }, (_before, after) => {
    after.save('Asset', { id: '1', name: 'half' });
    throw new Error('step failed');
  });
  await expect(failing).rejects.toThrow('step failed');
  const migrate = (before: Database<Schema>, after: Database<Schema>, oldVersion: number) => {
    for (const { id, name } of before.objects('Asset')) after.save('Asset', { id, name: `${name} ${oldVersion}` });
  };
  for (const start of ['first', 'second']) {
    const migrated = await reopen({ schemaVersion: 3 }, migrate);
    // The number in the names is the old version. It is 1 although an attempt failed before, so
    // that attempt left no trace. A second run of the migration would add another number to the
    // names.
    expect(migrated.objects('Asset').records, start).toMatchObject([{ name: 'Tron 1' }, { name: '? 1' }]);
  }
  // The file now has version 3, and the plain descriptor asks for version 1.
  await expect(reopen()).rejects.toThrow('newer version');
});
