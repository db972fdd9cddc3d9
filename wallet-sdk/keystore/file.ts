/**
 * Stores a text so that a failed write can't lose it. The text is under one of two storage keys. A new version is
 * written under the other key and read back, and only then the old version is removed. If the app is interrupted
 * meanwhile, the newest complete version counts.
 */
import type { SdkStorage } from '../types.ts';

const KEYS = ['keystore.a', 'keystore.b'] as const;

/** Thrown if the stored key store is incomplete. No PIN can open such a key store. */
export class KeyStoreDamaged extends Error {
  override readonly message = 'The key store is damaged';
}

interface Version {
  key: string;
  number: number;
  text: string;
}

export function createSafeFile(storage: SdkStorage) {
  /**
   * All values whose write has failed. None of them must count, even if it is complete and can't be removed at the
   * moment. Otherwise the wallet might open only with a new PIN that the user believes was refused.
   */
  const rejected = new Set<string>();

  async function readValue(key: string) {
    const value = await storage.get(key);
    if (value === null || !rejected.has(value)) return value;
    await storage.remove(key).catch(() => {});
    return null;
  }

  async function read(): Promise<{ newest?: Version; isDamaged: boolean }> {
    const stored = await Promise.all(KEYS.map(async (key) => ({ key, value: await readValue(key) })));
    const versions = stored.flatMap(({ key, value }) => parse(key, value));
    const [newest] = versions.sort((one, other) => other.number - one.number);
    return { newest, isDamaged: !newest && stored.some(({ value }) => value !== null) };
  }

  return {
    async read(): Promise<string | undefined> {
      const { newest, isDamaged } = await read();
      if (isDamaged) throw new KeyStoreDamaged();
      return newest?.text;
    },

    async write(text: string): Promise<void> {
      const { newest } = await read();
      const key = newest?.key === KEYS[0] ? KEYS[1] : KEYS[0];
      const value = `${(newest?.number ?? 0) + 1} ${text.length} ${text}`;
      try {
        await storage.set(key, value);
        if ((await storage.get(key)) !== value) throw new Error('The key store could not be written');
      } catch (error) {
        rejected.add(value);
        await storage.remove(key).catch(() => {});
        throw error;
      }
      rejected.delete(value);
      // From here on, `read` returns the new version. If the old one can't be removed, the next write replaces it.
      if (newest) await storage.remove(newest.key).catch(() => {});
    },

    async remove(): Promise<void> {
      for (const key of KEYS) await storage.remove(key);
    },
  };
}

/**
 * Reads a stored version. The value contains the length of its text. If the actual length differs, the text was only
 * partly written, and the value is ignored.
 */
function parse(key: string, value: string | null): Version[] {
  const [, number, length, text] = /^(\d+) (\d+) (.*)$/s.exec(value ?? '') ?? [];
  return text !== undefined && text.length === Number(length) ? [{ key, number: Number(number), text }] : [];
}
