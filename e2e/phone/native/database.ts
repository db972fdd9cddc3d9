/** Fake for the phone's database: SQLite with its files in the simulated phone's folder. */
import { rmSync } from 'node:fs';
import Sqlite from 'libsql';
import type { Device } from '../device';
import { SharedObject } from './sharedObjects';
import { assertText, type FakeModule } from './twins';

type Values = Record<string, unknown>;

/**
 * Returns the values for a statement's placeholders. The app passes plain values and bytes separately, each by its
 * position or its name.
 */
function bind(plain: Values, bytes: Values, isList: boolean): unknown[] {
  const all = Object.entries({ ...plain, ...bytes });
  for (const [name, value] of all) if (value === undefined) throw new Error(`The bound value ${name} is undefined`);
  // Positions are compared as numbers, so 10 comes after 9. Plain values {0: 'a', 2: 5} and bytes
  // {1: b} become ['a', b, 5].
  if (isList) return all.sort(([one], [other]) => Number(one) - Number(other)).map(([, value]) => value);
  // The names lose their prefix, so {$id: 7} becomes [{id: 7}]. Without values the list is empty,
  // and the statement runs without arguments.
  return all.length ? [Object.fromEntries(all.map(([name, value]) => [name.replace(/^[$:@]/, ''), value]))] : [];
}

/**
 * A statement is usable only after `prepareSync` of a database has set its two fields. Running it
 * stores the rows that it returns, and the methods for stepping and for getting all rows then take
 * them from that store.
 */
class NativeStatement extends SharedObject {
  statement!: Sqlite.Statement;
  findRoom!: () => void;
  #rows: unknown[] = [];

  runSync(_database: unknown, plain: Values, bytes: Values, isList: boolean) {
    const values = bind(plain, bytes, isList);
    // Checked at each run and before anything is written, so a disk that fills up after the
    // preparation makes the statement fail, too.
    this.findRoom();
    if (this.statement.reader) {
      this.#rows = this.statement.raw().all(...values);
      // The first row travels with the result, and only the others stay in the store. Of three
      // rows, two are left for stepping.
      return { lastInsertRowId: 0, changes: 0, firstRowValues: this.#rows.shift() ?? [] };
    }
    const { lastInsertRowid, changes } = this.statement.run(...values);
    return { lastInsertRowId: Number(lastInsertRowid), changes, firstRowValues: [] };
  }
  async runAsync(database: unknown, plain: Values, bytes: Values, isList: boolean) {
    return this.runSync(database, plain, bytes, isList);
  }
  stepSync() {
    return this.#rows.shift() ?? null;
  }
  async stepAsync() {
    return this.stepSync();
  }
  getAllSync() {
    // Hands out the rows not yet taken and empties the store, so a second call returns an empty
    // list.
    return this.#rows.splice(0);
  }
  async getAllAsync() {
    return this.getAllSync();
  }
  getColumnNamesSync() {
    return this.statement.columns().map(({ name }) => name);
  }
  async getColumnNamesAsync() {
    return this.getColumnNamesSync();
  }
  resetSync() {}
  async resetAsync() {}
  finalizeSync() {}
  async finalizeAsync() {}
}

/** Statements that need free space. All others work on a full disk, too. */
const WRITES = /\b(INSERT|UPDATE|DELETE|VACUUM)\b/i;

/** Creates the module. `close` closes all open files, as happens when the phone ends the app. */
export function databaseModule(device: Device): { module: FakeModule; close: () => void } {
  // Shared by all databases of this module. `closeSync` removes its file from the set, so that
  // `close` doesn't close it again.
  const open = new Set<Sqlite.Database>();
  function findRoom(source: string) {
    // Searches the whole source, so one writing statement among several makes `execSync` fail
    // before any of them runs.
    if (device.isFull && WRITES.test(source)) throw new Error('Error code 13: database or disk is full');
  }

  class NativeDatabase extends SharedObject {
    readonly databasePath: string;
    readonly file: Sqlite.Database;

    constructor(path: string) {
      super();
      assertText(path, 'A database');
      this.databasePath = path;
      // The file is opened right here, which leaves nothing to do for `initSync`.
      this.file = new Sqlite(path);
      open.add(this.file);
    }
    initSync() {}
    async initAsync() {}
    closeSync() {
      open.delete(this.file);
      this.file.close();
    }
    async closeAsync() {
      this.closeSync();
    }
    execSync(source: string) {
      findRoom(source);
      this.file.exec(source);
    }
    async execAsync(source: string) {
      this.execSync(source);
    }
    isInTransactionSync() {
      return this.file.inTransaction;
    }
    async isInTransactionAsync() {
      return this.isInTransactionSync();
    }
    prepareSync(statement: NativeStatement, source: string) {
      statement.statement = this.file.prepare(source);
      statement.findRoom = () => findRoom(source);
    }
    async prepareAsync(statement: NativeStatement, source: string) {
      this.prepareSync(statement, source);
    }
  }

  return {
    module: {
      NativeDatabase,
      NativeStatement,
      NativeSession: class extends SharedObject {},
      defaultDatabaseDirectory: device.folder,
      ensureDatabasePathExistsSync() {},
      async ensureDatabasePathExistsAsync() {},
      async deleteDatabaseAsync(path: string) {
        rmSync(path);
      },
    },
    close() {
      for (const file of open) file.close();
      open.clear();
    },
  };
}
