import { type Answer, Reply } from '../types.ts';

/** Thrown when a node refuses a request. The message is the same as that of a real node. */
export class Refusal extends Error {
  constructor(
    message: string,
    /** The node's error code, if it has one. */
    readonly code: string | number = '',
  ) {
    super(message);
  }
}

/** Wraps a route so that a `Refusal` becomes a reply with status 400 and the node's message. */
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
