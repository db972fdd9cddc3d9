/**
 * Reads and writes the wallet's database files. Each file is read completely before the rest of the app runs. After
 * that, opening, reading and writing a database are synchronous.
 */
import { withChecksum, withoutChecksum } from './checksum';
import { Database } from './database';
import type { DatabaseDescriptor, Records, RecordType } from './schema';
import { CHUNK_LENGTH, joinInChunks, readSections, type Section } from './sections';

/**
 * Stores database files on the device, or in memory for tests. A file is a list of strings, called chunks. The first
 * chunks contain all records as they were when the file was last merged: a single chunk for a small file, several for a
 * large one. Each later chunk contains the changes of one write block.
 */
export interface FileDriver {
  /**
   * Resolves when no other tab of the browser uses the files. Calls `onOpenElsewhere` if the wallet is open in another
   * tab.
   */
  claim?(onOpenElsewhere: () => void): Promise<void>;
  /** Returns the chunks of a file, or an empty list if the file doesn't exist yet. */
  read(path: string): Promise<readonly string[]>;
  append(path: string, chunk: string): void;
  /** Replaces all chunks of a file in one step. No old chunk remains stored. */
  replace(path: string, chunks: readonly string[]): void;
  /**
   * Replaces all chunks of a file with differently divided ones that contain the same records. Called before anything
   * else is written to the file. If the device has no room for the new chunks, the file stays as it is, and later
   * changes are stored normally. Missing on phones, which read one long chunk as fast as several short ones.
   */
  rearrange?(path: string, chunks: readonly string[]): Promise<void>;
  /** Deletes a file that can't be read. */
  discard(path: string): Promise<void>;
  /**
   * Resolves when all earlier changes are stored. Rejects if the device can't store them, for example because the disk
   * is full.
   */
  flush(): Promise<void>;
}

/**
 * Converts the records of a file from an older schema version to the current one. Reads them from `before`, which can't
 * be changed, and saves them in `after`.
 */
export type Migration<Schema> = (before: Database<Schema>, after: Database<Schema>, oldVersion: number) => void;

/**
 * Limits how much a file grows. Each write block appends its changes. Once the changes have more characters than
 * `MAX_CHANGES`, and more than twice as many as the merged records, the file is merged: written again with only the
 * current records.
 */
const MAX_CHANGES = 1_000_000;

interface Content {
  /** The schema version with which the file was written. 0 for a new file. */
  version: number;
  sections: readonly Section[];
  /** Number of characters in the merged chunks, and in the changes that were appended since. */
  merged: number;
  changed: number;
}

interface Opened {
  database: Pick<Database<unknown>, 'clear'>;
  /** Replaces the file's contents with only the current records. */
  merge(): void;
}

let driver: FileDriver;
const contents = new Map<string, Content>();
const opened = new Map<string, Opened>();

/**
 * Matches the error messages of browsers and SQLite for a full disk or an exceeded storage quota. These errors can
 * occur even when a file is only opened, because opening it writes to the disk.
 */
const FULL = /\bfull\b|quota/i;

/** Thrown when a database file can't be read. If `isDamaged` is true, trying again is useless. */
export class UnreadableFile extends Error {
  constructor(
    readonly path: string,
    readonly isDamaged: boolean,
    cause: unknown,
  ) {
    const reason = (cause as Error).message;
    const message = FULL.test(String(cause))
      ? 'This device has no room left, and without any the wallet cannot be opened. Nothing in it has been changed. Free up some space, then try again.'
      : `The wallet's file ${path} cannot be read: ${reason}. Nothing in it has been changed.`;
    super(message, { cause });
  }
}

const countCharacters = (chunks: readonly string[]) => chunks.reduce((sum, { length }) => sum + length, 0);

const NEW_FILE: Content = { version: 0, sections: [], merged: 0, changed: 0 };

/** Number of chunks that are parsed without a pause. */
const CHUNKS_AT_ONCE = 2_000;

/**
 * Parses a file's chunks. Pauses regularly, so that the wallet still responds to taps while a long history is parsed.
 */
async function parse(path: string, stored: readonly string[]): Promise<Content> {
  const chunks: string[] = [];
  const sections: Section[] = [];
  let { version } = NEW_FILE;
  for (const [index, checked] of stored.entries()) {
    if (index % CHUNKS_AT_ONCE === 0) await new Promise<void>((resolve) => setTimeout(resolve, 0));
    try {
      let chunk = withoutChecksum(checked);
      chunks.push(chunk);
      if (index === 0) {
        const [beginning = ''] = chunk.split('\n\n', 1);
        if (!/^\d+$/.test(beginning)) throw new Error('its beginning is damaged');
        version = Number(beginning);
        chunk = chunk.slice(beginning.length + 2);
      }
      sections.push(...readSections(chunk));
    } catch (cause) {
      throw new UnreadableFile(path, true, cause);
    }
  }
  // Determines which chunks are merged ones: the first chunk, and each chunk after a long one. Only the last merged
  // chunk can be shorter than `CHUNK_LENGTH`.
  const isMerged = (_chunk: string, index: number) => (chunks[index - 1]?.length ?? CHUNK_LENGTH) >= CHUNK_LENGTH;
  const merged = countCharacters(chunks.filter(isMerged));
  return { version, sections, merged, changed: countCharacters(chunks) - merged };
}

/**
 * Splits the first chunk of a file if it is too long, as in files that an earlier version of the wallet stored. The
 * records stay the same.
 */
async function splitFirst(path: string, [first = '', ...others]: readonly string[]) {
  if (!driver.rearrange || first.length < CHUNK_LENGTH) return;
  const chunks = joinInChunks(withoutChecksum(first).split('\n\n'));
  if (chunks.length > 1) await driver.rearrange(path, [...chunks.map(withChecksum), ...others]);
}

/**
 * Reads all database files. If one can't be read or is damaged, throws without changing any file. If the wallet is open
 * in another tab of the browser, calls `onOpenElsewhere` and waits until that tab is closed. The other tab has its own
 * copy of the records in memory, so each tab would overwrite what the other one stores.
 */
export async function readDatabaseFiles(
  paths: readonly string[],
  from: FileDriver,
  onOpenElsewhere: () => void = () => {},
) {
  driver = from;
  opened.clear();
  await driver.claim?.(onOpenElsewhere);
  async function read(path: string) {
    const stored = await driver.read(path);
    contents.set(path, await parse(path, stored));
    await splitFirst(path, stored);
  }
  await Promise.all(paths.map(read));
}

/**
 * Opens a database. All callers get the same object. If the migration to a newer schema version fails, the file stays
 * as it was.
 */
export function openDatabase<const Types extends readonly RecordType[]>(
  { Schemas, path, schemaVersion }: DatabaseDescriptor<Types>,
  migrate?: Migration<Records<Types>>,
): Database<Records<Types>> {
  const known = opened.get(path);
  if (known) return known.database as Database<Records<Types>>;
  const content = contents.get(path);
  if (!content) throw new Error(`The database file ${path} has not been read`);
  const { version, sections } = content;
  if (version > schemaVersion) throw new Error(`The database file ${path} is of a newer version of the wallet`);

  let { merged, changed } = content;
  const merge = () => {
    const chunks = joinInChunks([String(schemaVersion), ...database.toSections()]);
    driver.replace(path, chunks.map(withChecksum));
    merged = countCharacters(chunks);
    changed = 0;
  };
  let isMigrating = version < schemaVersion;
  const database = new Database<Records<Types>>(Schemas, sections, (changes) => {
    if (isMigrating) return;
    changed += changes.length;
    if (changed > Math.max(MAX_CHANGES, 2 * merged)) merge();
    else driver.append(path, withChecksum(changes));
  });
  if (isMigrating) {
    if (migrate && version > 0) {
      const before = new Database<Records<Types>>(Schemas, sections, () => {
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

/**
 * Rewrites the file with only the current records. Otherwise, deleted and overwritten records stay in the file until
 * the database rewrites it by itself.
 */
export function rewriteDatabase(path: string) {
  opened.get(path)?.merge();
}

/** Deletes all records of a database, in memory and on the disk. */
export function eraseDatabase(path: string) {
  const known = opened.get(path);
  if (known) {
    known.database.clear();
    known.merge();
  } else {
    driver.replace(path, [withChecksum('0')]);
    contents.set(path, NEW_FILE);
  }
}

/**
 * Resolves when all earlier changes are stored, so that they aren't lost if the app is closed. Rejects if the device
 * can't store them.
 */
export const databasesStored = () => driver.flush();
