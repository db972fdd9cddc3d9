/**
 * The wallet's database files. They are read whole before the rest of the app runs; from then on opening, reading and
 * writing don't wait.
 */
import { Database } from './database';
import type { DatabaseDescriptor } from './schema';
import { joinSections, readSections } from './sections';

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

let driver: FileDriver;
const contents = new Map<string, readonly string[]>();
const opened = new Map<string, Database>();

/** Fails when a file can't be read, is damaged, or when the wallet is open elsewhere; nothing is changed then. */
export async function readDatabaseFiles(paths: readonly string[], from: FileDriver) {
  driver = from;
  opened.clear();
  const texts = await Promise.all(paths.map((path) => driver.read(path)));
  for (const [index, path] of paths.entries()) contents.set(path, texts[index] as readonly string[]);
}

/** Another tab of the browser holds the records in its memory: what this one stored would be lost. */
export class OpenElsewhereError extends Error {
  override readonly message = 'The wallet is open in another tab.';
}

export const unreadable = (path: string, cause: unknown) =>
  new Error(`The wallet's file ${path} cannot be read: ${(cause as Error).message}. Nothing in it has been changed.`, {
    cause,
  });

/** The file's version, 0 for a new one, and its records. */
function parse(path: string, [first = '0', ...changes]: readonly string[]) {
  try {
    const [version = ''] = first.split('\n\n', 1);
    if (!/^\d+$/.test(version)) throw new Error('its beginning is damaged');
    const texts = [first.slice(version.length + 2), ...changes];
    return { version: Number(version), sections: texts.flatMap(readSections) };
  } catch (cause) {
    throw unreadable(path, cause);
  }
}

/** Every caller gets the same open database. A failing migration leaves the file as it was. */
export function openDatabase(descriptor: DatabaseDescriptor, migrate?: Migration): Database {
  const { path, schemaVersion } = descriptor;
  const known = opened.get(path);
  if (known) return known;
  const texts = contents.get(path);
  if (!texts) throw new Error(`The database file ${path} has not been read`);
  const { version, sections } = parse(path, texts);
  if (version > schemaVersion) throw new Error(`The database file ${path} is of a newer version of the wallet`);

  let merged = texts[0]?.length ?? 0;
  let changed = texts.reduce((sum, { length }) => sum + length, -merged);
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
