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
