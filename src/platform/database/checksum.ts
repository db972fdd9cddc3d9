/**
 * Checksums of the chunks in a database file. Each stored chunk begins with a line that contains its checksum. So a
 * chunk that was truncated or changed on the disk is detected before its records are used. Chunks that earlier versions
 * of the wallet stored have no such line.
 */
const MARK = '#';

/**
 * Number of characters to encode at a time. Encoding a long text in one go would need a second copy of it in memory.
 */
const PART = 16_384;
const bytes = new Uint8Array(3 * PART + 4);
const words = new Int32Array(bytes.buffer);

interface Sums {
  sum: number;
  sumOfSums: number;
}

/**
 * Adds the first `count` items to both sums. A separate function, because JavaScript engines optimise a frequently
 * called function sooner than one long loop.
 */
function add(sums: Sums, items: Int32Array | Uint8Array, count: number) {
  let { sum, sumOfSums } = sums;
  for (let index = 0; index < count; index++) {
    sum = (sum + (items[index] as number)) | 0;
    sumOfSums = (sumOfSums + sum) | 0;
  }
  sums.sum = sum;
  sums.sumOfSums = sumOfSums;
}

const isFirstHalf = (code: number) => code >= 0xd800 && code < 0xdc00;

/**
 * Returns the checksum of a text. Sums up the text's UTF-8 bytes as 32-bit integers, because summing up single
 * characters takes six times as long on phones.
 */
function sumOf(text: string): string {
  const encoder = new TextEncoder();
  const sums: Sums = { sum: 0, sumOfSums: 0 };
  /** Number of bytes so far. */
  let length = 0;
  /** Number of 32-bit integers that were added to the sums. */
  let added = 0;
  /** Number of bytes at the start of `bytes` that don't fill a 32-bit integer yet. */
  let rest = 0;
  for (let start = 0; start < text.length; ) {
    let end = start + PART;
    if (isFirstHalf(text.charCodeAt(end - 1))) end--;
    const { written } = encoder.encodeInto(text.slice(start, end), bytes.subarray(rest));
    start = end;
    length += written;
    const filled = rest + written;
    add(sums, words, filled >> 2);
    added += filled >> 2;
    rest = filled & 3;
    bytes.copyWithin(0, filled - rest, filled);
  }
  add(sums, bytes, rest);
  // Includes the text's length in the checksum, as if `sum` had started with the length instead of 0. The length in
  // bytes is known only after the loop.
  const sum = sums.sum + length;
  const sumOfSums = sums.sumOfSums + Math.imul(added + rest, length);
  return `${(sum >>> 0).toString(36)}.${(sumOfSums >>> 0).toString(36)}`;
}

export const withChecksum = (text: string) => `${MARK}${sumOf(text)}\n${text}`;

export function withoutChecksum(stored: string): string {
  if (!stored.startsWith(MARK)) return stored;
  const end = stored.indexOf('\n');
  const text = stored.slice(end + 1);
  if (stored.slice(1, end) !== sumOf(text)) throw new Error('its records are damaged');
  return text;
}
