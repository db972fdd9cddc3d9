import { type Answer, Reply } from '../types.ts';

/** A node's own words for what it doesn't take. */
export class Refusal extends Error {
  constructor(
    message: string,
    /** Where the node gives one. */
    readonly code: string | number = '',
  ) {
    super(message);
  }
}

/** Turns a node's refusal into the answer that carries it. */
export const refusing =
  (answer: Answer): Answer =>
  async (request) => {
    try {
      return await answer(request);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      return new Reply(400, { error: error.code ? `${error.code}: ${error.message}` : error.message });
    }
  };
