/**
 * Validates the messages from a page. Messages that are incomplete, too large or have a field of the wrong type are
 * ignored.
 */
import type { NamedMessage, PageMessage } from './protocol';

const LONGEST_MESSAGE = 2_000_000;
/**
 * Maximum nesting depth of a message. Real requests have only a few levels. Phones fail to convert an object with about
 * a thousand levels back to JSON.
 */
const MAX_DEPTH = 64;

/**
 * Returns the origin (scheme, host name and port) of an http or https URL. Returns null for anything else, such as a
 * file, a `data:` URL, or the sender "null" of a sandboxed iframe.
 */
export function originOf(url: unknown): string | null {
  if (typeof url !== 'string') return null;
  try {
    const { origin, protocol } = new URL(url);
    return protocol === 'https:' || protocol === 'http:' ? origin : null;
  } catch {
    return null;
  }
}

type Shape = (value: unknown) => boolean;

const isText: Shape = (value) => typeof value === 'string';
const isPage: Shape = (value) => originOf(value) !== null;
const isNumber: Shape = (value) => Number.isSafeInteger(value);
const isFlag: Shape = (value) => typeof value === 'boolean';
const isTexts: Shape = (value) => Array.isArray(value) && value.every(isText);
const isAnything: Shape = () => true;

type Shapes = {
  [Type in PageMessage['type']]: { [Field in keyof Omit<Extract<PageMessage, { type: Type }>, 'type'>]-?: Shape };
};

const SHAPES: Shapes = {
  hello: { url: isText, isStep: isFlag },
  moved: { url: isText, isStep: isFlag },
  bye: {},
  about: { title: isText, description: isText, images: isTexts, favicons: isTexts },
  sign: { id: isNumber, data: isAnything, version: (value) => value === undefined || value === 2 },
  call: { id: isNumber, method: isText, params: isAnything },
  open: { url: isPage },
  go: { url: isPage },
  walk: { steps: isNumber },
  failed: { message: isText },
  close: {},
  console: { value: isText },
};

/**
 * The id of a page load may contain only digits. It is inserted into JavaScript code that runs in the page, so any
 * other characters could inject code.
 */
const isLoad: Shape = (value) => typeof value === 'string' && /^\d{1,40}$/.test(value);

/**
 * Whether a value has at most `MAX_DEPTH` nested levels. Uses a loop, because with a recursive function, a malicious
 * page could cause a stack overflow.
 */
function isShallow(value: unknown): boolean {
  let level = [value];
  for (let depth = 0; depth < MAX_DEPTH; depth++) {
    level = level.flatMap((one) => (typeof one === 'object' && one !== null ? Object.values(one) : []));
    if (level.length === 0) return true;
  }
  return false;
}

export function readMessage(text: unknown): NamedMessage | null {
  if (typeof text !== 'string' || text.length > LONGEST_MESSAGE) return null;
  let message: Record<string, unknown> | null;
  try {
    message = JSON.parse(text);
  } catch {
    return null;
  }
  const type = message?.type;
  if (!message || typeof type !== 'string' || !Object.hasOwn(SHAPES, type)) return null;
  const fields = Object.entries<Shape>({ ...SHAPES[type as PageMessage['type']], load: isLoad });
  const isWhole = isShallow(message) && fields.every(([name, isRight]) => isRight(message[name]));
  return isWhole ? (message as unknown as NamedMessage) : null;
}
