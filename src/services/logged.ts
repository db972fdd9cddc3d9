import { logError } from '@/config/logging';

/** Notes a failure under the event's name and passes it on. */
export async function logged<Answer>(event: string, run: () => Promise<Answer>): Promise<Answer> {
  try {
    return await run();
  } catch (error) {
    logError(event, error);
    throw error;
  }
}

/** One record that can't be read is noted and left out: the others are shown. */
export const readable = <From, To>(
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
