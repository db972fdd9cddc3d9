/**
 * The wallet's database files. They are read whole before the rest of the app runs; from then on opening, reading and
 * writing don't wait.
 */
import { Database } from './database';
import type { DatabaseDescriptor } from './schema';
import { joinSections, readSections, type Section } from './sections';

/**
 * Where files lie: on the device, or in the memory of a test. A file is a list of texts: the first tells all that it
 * held at that time, the others what was changed since.
 */
export interface FileDriver {
  /** No texts for a file that doesn't exist yet. */
  read(path: string): Promise<readonly string[]>;
  append(path: string, text: string): void;
  /** Puts one text in the place of all. */
  replace(path: string, text: string): void;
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

let driver: FileDriver;
const contents = new Map<string, Content>();
const opened = new Map<string, Database>();

/** Another tab of the browser holds the records in its memory: what this one stored would be lost. */
export class OpenElsewhereError extends Error {
  override readonly message = 'The wallet is open in another tab.';
}

export const unreadable = (path: string, cause: unknown) =>
  new Error(`The wallet's file ${path} cannot be read: ${(cause as Error).message}. Nothing in it has been changed.`, {
    cause,
  });

function parse(path: string, [first = '0', ...changes]: readonly string[]): Content {
  try {
    const [version = ''] = first.split('\n\n', 1);
    if (!/^\d+$/.test(version)) throw new Error('its beginning is damaged');
    const sections = [first.slice(version.length + 2), ...changes].flatMap(readSections);
    const changed = changes.reduce((sum, { length }) => sum + length, 0);
    return { version: Number(version), sections, merged: first.length, changed };
  } catch (cause) {
    throw unreadable(path, cause);
  }
}

/** Fails when a file can't be read, is damaged, or when the wallet is open elsewhere; nothing is changed then. */
export async function readDatabaseFiles(paths: readonly string[], from: FileDriver) {
  driver = from;
  opened.clear();
  const read = async (path: string) => contents.set(path, parse(path, await driver.read(path)));
  await Promise.all(paths.map(read));
}

/** Every caller gets the same open database. A failing migration leaves the file as it was. */
export function openDatabase(descriptor: DatabaseDescriptor, migrate?: Migration): Database {
  const { path, schemaVersion } = descriptor;
  const known = opened.get(path);
  if (known) return known;
  const content = contents.get(path);
  if (!content) throw new Error(`The database file ${path} has not been read`);
  const { version, sections } = content;
  if (version > schemaVersion) throw new Error(`The database file ${path} is of a newer version of the wallet`);

  let { merged, changed } = content;
  const merge = () => {
    const text = joinSections([String(schemaVersion), ...database.toSections()]);
    driver.replace(path, text);
    merged = text.length;
    changed = 0;
  };
  let isMigrating = version < schemaVersion;
  const database = new Database(descriptor, sections, (changes) => {
    if (isMigrating) return;
    changed += changes.length;
    if (changed > Math.max(MOST_CHANGES, 2 * merged)) merge();
    else driver.append(path, changes);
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
  opened.set(path, database);
  contents.delete(path);
  return database;
}
