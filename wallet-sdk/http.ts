/** JSON over HTTP with a time limit. Errors name the host alone: paths, queries and bodies may tell who asks for what. */

/** Answers the parsed body of a successful reply. */
export type JsonRequest = (address: string, init?: RequestInit) => Promise<unknown>;

/** Nothing came back that tells whether the server did what it was asked. */
export class NoAnswer extends Error {
  override name = 'NoAnswer';
}

/** It was answered, and the answer is no. */
export class Refused extends Error {
  override name = 'Refused';

  constructor(
    message: string,
    /** The node's own word for the reason, where it has one. */
    readonly code?: string,
  ) {
    super(message);
  }
}

/** The server's refusal. */
export class HttpError extends Refused {
  override name = 'HttpError';

  constructor(
    message: string,
    readonly status: number,
    /** Parsed when it was JSON, else its text. */
    readonly body: unknown,
  ) {
    super(message);
  }
}

const TIME_LIMIT = 30_000;

export function createJsonRequest(fetch: typeof globalThis.fetch, timeLimit = TIME_LIMIT): JsonRequest {
  return async (address, init) => {
    const host = hostOf(address);
    const controller = new AbortController();
    const timer = setTimeout(() => controller.abort(), timeLimit);
    let response: Response;
    let text: string;
    try {
      response = await fetch(address, { ...init, signal: controller.signal });
      text = await response.text();
    } catch {
      throw new NoAnswer(controller.signal.aborted ? `No answer from ${host} in time` : `No connection to ${host}`);
    } finally {
      clearTimeout(timer);
    }

    const body = parse(text);
    if (response.status >= 500) throw new NoAnswer(`${host} is out of order (${response.status})`);
    if (!response.ok) throw new HttpError(`${host} refused the request (${response.status})`, response.status, body);
    if (typeof body === 'string') throw new NoAnswer(`${host} answered something other than JSON`);
    return body;
  };
}

export const hostOf = (address: string) => /^\w+:\/\/([^/]+)/.exec(address)?.[1] ?? 'the server';

export const postJson = (body: unknown): RequestInit => ({
  method: 'POST',
  headers: { 'Content-Type': 'application/json' },
  body: JSON.stringify(body),
});

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
