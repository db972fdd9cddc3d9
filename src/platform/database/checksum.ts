/**
 * A stored text begins with a line of its own: what its characters add up to. One that was cut off or changed on the
 * disk is noticed before anybody takes its records for the truth. Texts of earlier versions have no such line.
 */
const MARK = '#';

/** Four bytes at a time: a phone's engine takes six times as long over single characters. */
function sumOf(text: string): string {
  const bytes = new TextEncoder().encode(text);
  const words = new Int32Array(bytes.buffer, 0, bytes.length >> 2);
  let sum = bytes.length;
  let sumOfSums = 0;
  for (let index = 0; index < words.length; index++) {
    sum = (sum + (words[index] as number)) | 0;
    sumOfSums = (sumOfSums + sum) | 0;
  }
  for (let index = words.length * 4; index < bytes.length; index++) {
    sum = (sum + (bytes[index] as number)) | 0;
    sumOfSums = (sumOfSums + sum) | 0;
  }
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
