import { logError } from '@/config/logging';

/** Calls `run`. If it fails, logs the error under the event's name and throws it again. */
export async function logged<Answer>(event: string, run: () => Promise<Answer>): Promise<Answer> {
  try {
    return await run();
  } catch (error) {
    logError(event, error);
    throw error;
  }
}

/**
 * Converts records with `read`. If a record can't be read, it is left out and the error is passed to `note`, so that
 * the other records are still shown.
 */
export const convertReadable = <From, To>(
  records: readonly From[],
  read: (record: From) => To,
  note: (error: unknown) => void,
): To[] =>
  records.flatMap((record) => {
    try {
      return [read(record)];
    } catch (error) {
      note(error);
      return [];
    }
  });
