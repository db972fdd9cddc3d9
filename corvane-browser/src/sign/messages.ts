/** Messages that pages ask to sign: their bytes, and how people read them. */
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';

/** In bytes. Nobody reads more before signing it. */
export const LONGEST_MESSAGE = 50_000;
/** In bytes. The largest contracts that are laid on the chain have half as many. */
export const LONGEST_TRANSACTION = 100_000;

/** In hexadecimal each byte takes two letters. What is longer isn't even converted. */
function refuseLong(text: string) {
  if (text.length > 2 * LONGEST_MESSAGE + 100) throw new Error('The message is too long');
}

const HEX = /^([\da-f]{2})*$/i;

/** TRON's pages send hexadecimal, with or without "0x". A text of another kind stands for itself. */
export function tronMessage(data: unknown): Uint8Array {
  const text = String(data ?? '');
  refuseLong(text);
  const hex = text.trim().replace(/^0x/i, '');
  return HEX.test(hex) ? hexToBytes(hex) : utf8ToBytes(text);
}

/** Ethereum's pages mark hexadecimal by "0x"; all else is the text itself. */
export function ethereumMessage(data: string): Uint8Array {
  refuseLong(data);
  const [, hex] = /^\s*0x((?:[\da-f]{2})*)\s*$/i.exec(data) ?? [];
  return hex === undefined ? utf8ToBytes(data) : hexToBytes(hex);
}

/** Text as text, all else in hexadecimal. */
export function readMessage(bytes: Uint8Array): string {
  const text = new TextDecoder().decode(bytes);
  const isText = bytesToHex(utf8ToBytes(text)) === bytesToHex(bytes) && !bytes.some((byte) => byte < 9);
  return isText ? visibleText(text) : `0x${bytesToHex(bytes)}`;
}

/** Signs that can't be seen, or that turn the direction of what follows: with them a text reads otherwise than it is. */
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
  // A second alphabet that no font draws.
  [0xe0000, 0xe0fff],
] as const;
/** More empty room than any text needs. It would push what follows out of sight. */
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

/** A page's text among others: it can't make lines of its own. */
export const lineOf = (text: string) => visibleText(text).replaceAll('\n', '\\n');

const LONGEST_HEX = 1_200;

/** Nobody reads so much hexadecimal, and a phone would take long to draw it. */
export const shortHex = (hex: string) =>
  hex.length <= LONGEST_HEX ? `0x${hex}` : `0x${hex.slice(0, LONGEST_HEX)}… (${hex.length / 2} bytes)`;
