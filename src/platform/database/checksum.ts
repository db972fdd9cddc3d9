/**
 * Checksums of the texts in a database file. Each stored text begins with a line that holds its checksum, so that a
 * text that was cut off or changed on the disk is noticed before its records are used. Texts of earlier versions have
 * no such line.
 */
const MARK = '#';

/**
 * Characters that are encoded to bytes at a time. Encoding a long file at once would need its whole size in memory
 * again.
 */
const PART = 16_384;
const bytes = new Uint8Array(3 * PART + 4);
const words = new Int32Array(bytes.buffer);

interface Sums {
  sum: number;
  sumOfSums: number;
}

/**
 * Adds `count` numbers to the sums. A function of its own, because engines optimise a function that is called often
 * earlier than one long loop.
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
 * Returns the checksum of a text. Reads the text's bytes as 32-bit integers, because a phone's engine takes six times
 * as long over single characters.
 */
function sumOf(text: string): string {
  const encoder = new TextEncoder();
  const sums: Sums = { sum: 0, sumOfSums: 0 };
  let [length, added, rest] = [0, 0, 0];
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
  // Changes both sums to what they would be if they had started with the text's length, which is known only here.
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
