/**
 * The wallet's database files. They are read whole before the rest of the app runs; from then on opening, reading and
 * writing don't wait.
 */
import { withChecksum, withoutChecksum } from './checksum';
import { Database } from './database';
import type { DatabaseDescriptor } from './schema';
import { joinInTexts, readSections, type Section, TEXT_LENGTH } from './sections';

/**
 * Where files lie: on the device, or in the memory of a test. A file is a list of texts. The first ones hold all records
 * as they were when the file was last merged: one text for a small file, several for a large one. Each later text holds
 * the changes of one write block.
 */
export interface FileDriver {
  /** Waits until nobody else uses the files. When that takes long, `tell` is called. */
  claim?(tell: () => void): Promise<void>;
  /** No texts for a file that doesn't exist yet. */
  read(path: string): Promise<readonly string[]>;
  append(path: string, text: string): void;
  /** Replaces all texts of a file at once. The device keeps nothing of the old ones. */
  replace(path: string, texts: readonly string[]): void;
  /**
   * Replaces all texts of a file by others with the same records, before anything else is written to the file. If the
   * device has no room for them, the file stays as it is, and later changes don't wait for room. Missing on phones, which
   * read a long text as fast as several short ones.
   */
  rearrange?(path: string, texts: readonly string[]): Promise<void>;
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
  /** Characters of the merged texts, and of the changes since. */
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

const countCharacters = (texts: readonly string[]) => texts.reduce((sum, { length }) => sum + length, 0);

const NEW_FILE: Content = { version: 0, sections: [], merged: 0, changed: 0 };

/** Pauses again and again, because the page takes no press while a long history is parsed. */
async function parse(path: string, stored: readonly string[]): Promise<Content> {
  const texts: string[] = [];
  const sections: Section[] = [];
  let { version } = NEW_FILE;
  let sincePause = TEXT_LENGTH;
  for (const checked of stored) {
    if (sincePause >= TEXT_LENGTH) {
      await new Promise<void>((resolve) => setTimeout(resolve, 0));
      sincePause = 0;
    }
    sincePause += checked.length;
    try {
      let text = withoutChecksum(checked);
      texts.push(text);
      if (texts.length === 1) {
        const [beginning = ''] = text.split('\n\n', 1);
        if (!/^\d+$/.test(beginning)) throw new Error('its beginning is damaged');
        version = Number(beginning);
        text = text.slice(beginning.length + 2);
      }
      sections.push(...readSections(text));
    } catch (cause) {
      throw new UnreadableFile(path, true, cause);
    }
  }
  // The first text and all that follow a long one, since only the last merged text can be short.
  const isMerged = (_text: string, index: number) => (texts[index - 1]?.length ?? TEXT_LENGTH) >= TEXT_LENGTH;
  const merged = countCharacters(texts.filter(isMerged));
  return { version, sections, merged, changed: countCharacters(texts) - merged };
}

/** Splits a long text of an earlier version, which merged a file into one. Its records stay the same. */
async function splitFirst(path: string, [first = '', ...others]: readonly string[]) {
  if (!driver.rearrange || first.length < TEXT_LENGTH) return;
  const texts = joinInTexts(withoutChecksum(first).split('\n\n'));
  if (texts.length > 1) await driver.rearrange(path, [...texts.map(withChecksum), ...others]);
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
    contents.set(path, await parse(path, stored));
    await splitFirst(path, stored);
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
    const texts = joinInTexts([String(schemaVersion), ...database.toSections()]);
    driver.replace(path, texts.map(withChecksum));
    merged = countCharacters(texts);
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
    driver.replace(path, [withChecksum('0')]);
    contents.set(path, NEW_FILE);
  }
}

/** Resolves when every change so far will outlive the app; fails when the device refuses one. */
export const databasesStored = () => driver.flush();
