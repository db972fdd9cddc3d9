/**
 * Converts messages that pages want signed to bytes, and formats texts of pages so that the user sees everything in
 * them.
 */
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';

/** Maximum length of a message in bytes. Nobody would read a longer one before signing it. */
export const LONGEST_MESSAGE = 50_000;
/** Maximum length of a transaction in bytes: twice the size of the largest contracts that are published. */
export const LONGEST_TRANSACTION = 100_000;

/**
 * Throws if a message is too long. The check runs before a hexadecimal message is converted to bytes, so it allows two
 * characters per byte.
 */
function refuseLong(text: string) {
  if (text.length > 2 * LONGEST_MESSAGE + 100) throw new Error('The message is too long');
}

const HEX = /^([\da-f]{2})*$/i;

/**
 * Returns the bytes of a TRON message. TRON pages send hexadecimal, with or without "0x". Anything else is taken as
 * plain text.
 */
export function tronMessage(data: unknown): Uint8Array {
  const text = String(data ?? '');
  refuseLong(text);
  const hex = text.trim().replace(/^0x/i, '');
  return HEX.test(hex) ? hexToBytes(hex) : utf8ToBytes(text);
}

/**
 * Returns the bytes of an Ethereum message. Only a message that begins with "0x" is read as hexadecimal, all others are
 * plain text.
 */
export function ethereumMessage(data: string): Uint8Array {
  refuseLong(data);
  const [, hex] = /^\s*0x((?:[\da-f]{2})*)\s*$/i.exec(data) ?? [];
  return hex === undefined ? utf8ToBytes(data) : hexToBytes(hex);
}

/** Returns a message as the user sees it: as text if the bytes are valid text, otherwise in hexadecimal. */
export function readMessage(bytes: Uint8Array): string {
  const text = new TextDecoder().decode(bytes);
  const isText = bytesToHex(utf8ToBytes(text)) === bytesToHex(bytes) && !bytes.some((byte) => byte < 9);
  return isText ? visibleText(text) : `0x${bytesToHex(bytes)}`;
}

/**
 * Ranges of characters that are invisible or reverse the direction of the text after them. A page could use them to
 * show the user another text than the one that is signed, so their codes are shown instead.
 */
const HIDDEN = [
  [0x00, 0x08],
  [0x0b, 0x1f],
  [0x7f, 0x9f],
  [0xad, 0xad],
  [0x061c, 0x061c],
  [0x180e, 0x180e],
  [0x200b, 0x200b],
  [0x200e, 0x200f],
  [0x2028, 0x202e],
  [0x2060, 0x206f],
  [0xfeff, 0xfeff],
  [0xfff9, 0xfffb],
  // Tag characters: a second alphabet that no font draws.
  [0xe0000, 0xe0fff],
] as const;
/**
 * More spaces or line breaks in a row than any text needs. A page could use them to push the text that follows out of
 * sight.
 */
const EMPTY = /[\s\u115f\u1160\u2800\u3164\uffa0]{24,}|(?:[^\S\n]*\n){5,}/g;

function spellHidden(sign: string) {
  const code = sign.codePointAt(0) ?? 0;
  const isHidden = HIDDEN.some(([first, last]) => code >= first && code <= last);
  return isHidden ? `\\u${code.toString(16).padStart(4, '0')}` : sign;
}

const visibleText = (text: string) =>
  text
    .replace(/\r\n/g, '\n')
    .replace(/[^\n\t -~]/gu, spellHidden)
    .replace(EMPTY, (room) => `\n[… ${room.length} …]\n`);

/** Formats a text of a page as a single line, so that the page can't fake further lines on the sign card. */
export const lineOf = (text: string) => visibleText(text).replaceAll('\n', '\\n');

const LONGEST_HEX = 1_200;

/** Shortens long hexadecimal data. Nobody reads all of it, and a phone would take long to draw it. */
export const shortHex = (hex: string) =>
  hex.length <= LONGEST_HEX ? `0x${hex}` : `0x${hex.slice(0, LONGEST_HEX)}… (${hex.length / 2} bytes)`;
