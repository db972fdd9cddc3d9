/**
 * The one HTTP client, of the SDK and of the app around it. Its time limit covers the answer's body too. Errors name the
 * host alone: paths, queries and bodies may tell who asks for what.
 */

export interface HttpRequest {
  /** POST with a body, else GET. */
  method?: 'GET' | 'POST' | 'PUT' | 'DELETE';
  /** An object goes as JSON, a text as it stands. */
  body?: object | string;
  headers?: Record<string, string>;
  /** Milliseconds. */
  timeLimit?: number;
}

/** Answers the parsed body of a successful reply. */
export type JsonRequest = (address: string, request?: HttpRequest) => Promise<unknown>;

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

/** The server answered with a status that tells of a failure. */
export class HttpError extends Error {
  override name = 'HttpError';

  constructor(
    host: string,
    readonly status: number,
    /** Parsed when it was JSON, else its text. */
    readonly body: unknown,
  ) {
    super(`${host} refused the request (${status})`);
  }
}

/** What whoever stands before a server answers, such as a guard against too many requests. */
const PROXY_STATUSES = [401, 403, 408, 429];

/** Whether the server said no. One that is out of order may have done all the same what it was asked. */
export const isRefusal = (error: unknown): error is Refused | HttpError =>
  error instanceof Refused ||
  (error instanceof HttpError && error.status < 500 && !PROXY_STATUSES.includes(error.status));

const TIME_LIMIT = 30_000;

/** The answer, whatever its status, and its whole body. */
export async function requestText(
  address: string,
  init: RequestInit = {},
  timeLimit = TIME_LIMIT,
  fetch = globalThis.fetch,
): Promise<{ response: Response; text: string }> {
  const controller = new AbortController();
  const timer = setTimeout(() => controller.abort(), timeLimit);
  try {
    const response = await fetch(address, { ...init, signal: controller.signal });
    return { response, text: await response.text() };
  } catch {
    const host = hostOf(address);
    throw new NoAnswer(controller.signal.aborted ? `No answer from ${host} in time` : `No connection to ${host}`);
  } finally {
    clearTimeout(timer);
  }
}

/** An answer that isn't JSON comes as its text. */
export async function requestJson<Answer>(
  address: string,
  { method, body, headers, timeLimit }: HttpRequest = {},
  fetch?: typeof globalThis.fetch,
): Promise<Answer> {
  const init: RequestInit = {
    method: method ?? (body === undefined ? 'GET' : 'POST'),
    headers: { ...(typeof body === 'object' && { 'Content-Type': 'application/json' }), ...headers },
    body: typeof body === 'object' ? JSON.stringify(body) : body,
  };
  const { response, text } = await requestText(address, init, timeLimit, fetch);
  const answer = parse(text);
  if (!response.ok) throw new HttpError(hostOf(address), response.status, answer);
  return answer as Answer;
}

/** For records and lists: an answer that is neither, such as a page of a proxy, is a failure and no empty result. */
export async function requestData<Answer extends object>(address: string, request?: HttpRequest): Promise<Answer> {
  const answer = await requestJson<Answer | string | null>(address, request);
  if (!answer || typeof answer !== 'object') throw new NoAnswer(`The answer of ${hostOf(address)} can't be read`);
  return answer;
}

export const createJsonRequest =
  (fetch: typeof globalThis.fetch): JsonRequest =>
  async (address, request) => {
    const answer = await requestJson(address, request, fetch);
    if (typeof answer === 'string') throw new NoAnswer(`${hostOf(address)} answered something other than JSON`);
    return answer;
  };

export const hostOf = (address: string) => /^\w+:\/\/([^/]+)/.exec(address)?.[1] ?? 'the server';

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
