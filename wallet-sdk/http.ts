/**
 * The HTTP client of the SDK and of the app. Its timeout covers the response body too. Error messages contain only the
 * host, because paths, queries and bodies may reveal the user's addresses and requests.
 */

export interface HttpRequest {
  /** By default POST if there is a body, and GET otherwise. */
  method?: 'GET' | 'POST' | 'PUT' | 'DELETE';
  /** An object is sent as JSON, a string unchanged. */
  body?: object | string;
  headers?: Record<string, string>;
  /** In milliseconds. */
  timeLimit?: number;
}

/** Sends a request and resolves with the parsed body of a successful response. */
export type JsonRequest = (address: string, request?: HttpRequest) => Promise<unknown>;

/**
 * Thrown if there was no usable response. The outcome is unknown: the server may have carried out the request, or not.
 */
export class NoAnswer extends Error {
  override name = 'NoAnswer';
}

/** Thrown if the server answered, and refused the request. */
export class Refused extends Error {
  override name = 'Refused';

  constructor(
    message: string,
    /** The server's own code for the reason, if it returned one. */
    readonly code?: string,
  ) {
    super(message);
  }
}

/** Thrown if the response has an error status. */
export class HttpError extends Error {
  override name = 'HttpError';

  constructor(
    host: string,
    readonly status: number,
    /** The parsed body if it was JSON, otherwise its text. */
    readonly body: unknown,
  ) {
    super(`${host} refused the request (${status})`);
  }
}

/**
 * Statuses that may come from a proxy in front of the server, such as a rate limit. They don't mean that the server
 * itself refused the request.
 */
const PROXY_STATUSES = [401, 403, 408, 429];

/**
 * Returns whether an error proves that the server refused the request. An error with status 500 or above proves
 * nothing: the server may have carried out the request before it failed.
 */
export const isRefusal = (error: unknown): error is Refused | HttpError =>
  error instanceof Refused ||
  (error instanceof HttpError && error.status < 500 && !PROXY_STATUSES.includes(error.status));

const TIME_LIMIT = 30_000;

/** Fetches a response with its whole body, whatever its status is. */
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

/**
 * Sends a request and returns the parsed body. A body that isn't JSON is returned as text. Throws on an error status.
 */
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

/**
 * Fetches an object or a list. Throws if the body is neither, such as the error page of a proxy, which would otherwise
 * look like an empty result.
 */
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
