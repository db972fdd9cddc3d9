/** Requests with a time limit that covers the answer's body too. */

/** What start-up and wallet creation wait for must give up sooner than the rest. */
export const START_TIME_LIMIT = 5_000;
const TIME_LIMIT = 30_000;

/** Null when the answer takes too long. */
export async function inTime<Answer>(answer: Promise<Answer>, timeLimit: number): Promise<Answer | null> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeOver = new Promise<null>((resolve) => {
    timer = setTimeout(() => resolve(null), timeLimit);
  });
  try {
    return await Promise.race([answer, timeOver]);
  } finally {
    clearTimeout(timer);
  }
}

/** For what the first screens can do without, and must not wait for. */
export const inStartTime = <Answer>(answer: Promise<Answer>) => inTime(answer, START_TIME_LIMIT);

export async function limitedFetch(address: string, init: RequestInit = {}, timeLimit = TIME_LIMIT): Promise<Response> {
  const controller = new AbortController();
  const timer = setTimeout(() => controller.abort(), timeLimit);
  try {
    const response = await fetch(address, { ...init, signal: controller.signal });
    const { status, statusText, headers } = response;
    return new Response((await response.text()) || null, { status, statusText, headers });
  } catch (error) {
    throw controller.signal.aborted ? new Error(`No answer within ${timeLimit / 1000} seconds`) : error;
  } finally {
    clearTimeout(timer);
  }
}

/** The server refused: its status and the body of its answer. */
export class HttpError extends Error {
  override name = 'HttpError';

  constructor(
    readonly status: number,
    readonly data: unknown,
  ) {
    super(`Request failed with status code ${status}`);
  }
}

export interface JsonRequest {
  method?: 'GET' | 'POST' | 'PUT' | 'DELETE';
  body?: unknown;
  headers?: Record<string, string>;
  timeLimit?: number;
}

/** Sends and reads JSON; an answer that isn't JSON comes as its text. Raises `HttpError` on a refusal. */
export async function requestJson<Answer>(address: string, request: JsonRequest = {}): Promise<Answer> {
  const { method = request.body === undefined ? 'GET' : 'POST', body, headers, timeLimit } = request;
  const response = await limitedFetch(
    address,
    {
      method,
      headers: { ...(body !== undefined && { 'content-type': 'application/json' }), ...headers },
      body: body === undefined ? undefined : JSON.stringify(body),
    },
    timeLimit,
  );
  const text = await response.text();
  let data: unknown = text;
  try {
    data = JSON.parse(text);
  } catch {
    // The callers check what they read.
  }
  if (!response.ok) throw new HttpError(response.status, data);
  return data as Answer;
}

/** For records and lists: an answer that is neither, such as a page of a proxy, is a failure and no empty result. */
export async function requestData<Answer extends object>(address: string, request?: JsonRequest): Promise<Answer> {
  const answer = await requestJson<Answer | string | null>(address, request);
  if (!answer || typeof answer !== 'object') throw new Error("The server's answer can't be read");
  return answer;
}
