/*
 * Checks how messages become what the user reads: hidden characters are spelled out, long gaps are
 * replaced by their length, and bytes that aren't text appear in hexadecimal.
 */
import { expect, test } from 'vitest';
import { lineOf, readMessage, shortHex, tronMessage } from './messages';

const show = (text: string) => readMessage(new TextEncoder().encode(text));

test.each([
  ['Héllo 🐮\n\tto you', 'Héllo 🐮\n\tto you'],
  // With the direction reversed, the user would read "Send 1 TRX".
  ['Send \u202eXRT 1', 'Send \\u202eXRT 1'],
  ['pay\u200bpal', 'pay\\u200bpal'],
  // Tag characters, which no font draws.
  ['Log in\u{e0070}\u{e0061}\u{e0079}', 'Log in\\ue0070\\ue0061\\ue0079'],
  ['Log in\r\nnow', 'Log in\nnow'],
  [`Log in${'\n'.repeat(400)}and pay`, 'Log in\n[… 400 …]\nand pay'],
  [`Log in${'\u3164 '.repeat(400)}and pay`, 'Log in\n[… 800 …]\nand pay'],
])('the message %j is shown as %j', (text, shown) => expect(show(text)).toBe(shown));

test("a message that isn't text is shown in hexadecimal", () => {
  // The byte 255 never occurs in UTF-8, so decoding and encoding again gives other bytes.
  expect(readMessage(Uint8Array.of(255, 1))).toBe('0xff01');
  expect(readMessage(tronMessage(' 0x6869 '))).toBe('hi');
  expect(readMessage(tronMessage('hi!'))).toBe('hi!');
  expect(lineOf('x\nto: me')).toBe('x\\nto: me');
  // Of 20,000 digits, 1,200 are kept, which is 600 pairs.
  expect(shortHex('ab'.repeat(10_000))).toMatch(/^0x(ab){600}… \(10000 bytes\)$/);
});
