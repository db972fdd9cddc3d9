/**
 * The wallet's database files. They are read whole before the rest of the app runs; from then on opening, reading and
 * writing don't wait.
 */
import { withChecksum, withoutChecksum } from './checksum';
import { Database } from './database';
import type { DatabaseDescriptor } from './schema';
import { joinSections, readSections, type Section } from './sections';

/**
 * Where files lie: on the device, or in the memory of a test. A file is a list of texts: the first tells all that it
 * held at that time, the others what was changed since.
 */
export interface FileDriver {
  /** Waits until nobody else uses the files. When that takes long, `tell` is called. */
  claim?(tell: () => void): Promise<void>;
  /** No texts for a file that doesn't exist yet. */
  read(path: string): Promise<readonly string[]>;
  append(path: string, text: string): void;
  /** Puts one text in the place of all, of which the device keeps nothing. */
  replace(path: string, text: string): void;
  /** Removes a file that can't be read. */
  discard(path: string): Promise<void>;
  /** Resolves when all that was handed over is stored; fails when the device refuses it. */
  flush(): Promise<void>;
}

/** Brings records up to the descriptor's version. `before` is the file as it was, read-only. */
export type Migration = (before: Database, after: Database, oldVersion: number) => void;

/** Changes may take up this many characters, or twice what the file held, before they are merged. */
const MOST_CHANGES = 1_000_000;

interface Content {
  /** 0 for a new file. */
  version: number;
  sections: readonly Section[];
  /** Characters of the first text, and of the others together. */
  merged: number;
  changed: number;
}

interface Opened {
  database: Database;
  /** Writes the file anew, as the records are now. */
  merge(): void;
}

let driver: FileDriver;
const contents = new Map<string, Content>();
const opened = new Map<string, Opened>();

/** What browsers and SQLite say of a disk or a quota: they write also when they only open a file. */
const FULL = /\bfull\b|quota/i;

/** When it `isDamaged`, no further try will read it. */
export class UnreadableFile extends Error {
  constructor(
    readonly path: string,
    readonly isDamaged: boolean,
    cause: unknown,
  ) {
    const reason = (cause as Error).message;
    const message = FULL.test(String(cause))
      ? 'This device has no room left, and without any the wallet cannot be opened. Nothing in it has been changed. Make room, then try again.'
      : `The wallet's file ${path} cannot be read: ${reason}. Nothing in it has been changed.`;
    super(message, { cause });
  }
}

function parse(path: string, stored: readonly string[]): Content {
  try {
    const [first = '0', ...changes] = stored.map(withoutChecksum);
    const [version = ''] = first.split('\n\n', 1);
    if (!/^\d+$/.test(version)) throw new Error('its beginning is damaged');
    const sections = [first.slice(version.length + 2), ...changes].flatMap(readSections);
    const changed = changes.reduce((sum, { length }) => sum + length, 0);
    return { version: Number(version), sections, merged: first.length, changed };
  } catch (cause) {
    throw new UnreadableFile(path, true, cause);
  }
}

/**
 * Fails when a file can't be read or is damaged; nothing is changed then. `tellOpenElsewhere` is called when another tab
 * of the browser keeps this one waiting: it holds the records in its memory, and would undo what this one stores.
 */
export async function readDatabaseFiles(
  paths: readonly string[],
  from: FileDriver,
  tellOpenElsewhere: () => void = () => {},
) {
  driver = from;
  opened.clear();
  await driver.claim?.(tellOpenElsewhere);
  async function read(path: string) {
    const stored = await driver.read(path);
    // Both take long for a long history: what stands there meanwhile hears a press between them.
    await new Promise<void>((resolve) => setTimeout(resolve, 0));
    contents.set(path, parse(path, stored));
  }
  await Promise.all(paths.map(read));
}

/** Every caller gets the same open database. A failing migration leaves the file as it was. */
export function openDatabase(descriptor: DatabaseDescriptor, migrate?: Migration): Database {
  const { path, schemaVersion } = descriptor;
  const known = opened.get(path);
  if (known) return known.database;
  const content = contents.get(path);
  if (!content) throw new Error(`The database file ${path} has not been read`);
  const { version, sections } = content;
  if (version > schemaVersion) throw new Error(`The database file ${path} is of a newer version of the wallet`);

  let { merged, changed } = content;
  const merge = () => {
    const text = joinSections([String(schemaVersion), ...database.toSections()]);
    driver.replace(path, withChecksum(text));
    merged = text.length;
    changed = 0;
  };
  let isMigrating = version < schemaVersion;
  const database = new Database(descriptor, sections, (changes) => {
    if (isMigrating) return;
    changed += changes.length;
    if (changed > Math.max(MOST_CHANGES, 2 * merged)) merge();
    else driver.append(path, withChecksum(changes));
  });
  if (isMigrating) {
    if (migrate && version > 0) {
      const before = new Database(descriptor, sections, () => {
        throw new Error('The old state of a file is read-only');
      });
      database.write(() => migrate(before, database, version));
    }
    merge();
    isMigrating = false;
  }
  opened.set(path, { database, merge });
  contents.delete(path);
  return database;
}

/** Forgets what was deleted or changed: until then a file still holds it. */
export function rewriteDatabase(path: string) {
  opened.get(path)?.merge();
}

/** Leaves a file without a record, and without a trace of one. */
export function eraseDatabase(path: string) {
  const known = opened.get(path);
  if (known) {
    known.database.clear();
    known.merge();
  } else {
    driver.replace(path, withChecksum('0'));
    contents.set(path, parse(path, []));
  }
}

/** Resolves when every change so far will outlive the app; fails when the device refuses one. */
export const databasesStored = () => driver.flush();
