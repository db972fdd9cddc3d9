/**
 * Encodes and decodes the part of Protocol Buffers that TRON and BNB transactions use: whole numbers, and bytes, which
 * may contain another message.
 */
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';

const NUMBER = 0;
const BYTES = 2;
const MAX_NUMBER = 2n ** 63n - 1n;

export type Value = bigint | number | string | Uint8Array;

/** The fields of a message with their numbers, in ascending order. */
export type Schema = Record<string, number>;
export type Message<Fields extends Schema> = { [Name in keyof Fields]?: Value | Value[] };

/** Encodes a message. Zeros and empty values are left out, as the format requires. */
export function encodeMessage<Fields extends Schema>(schema: Fields, message: Message<Fields>): Uint8Array {
  const fields = Object.entries(schema).flatMap(([name, id]) =>
    [message[name] ?? []].flat().map((value) => ({ id, value })),
  );
  return concatBytes(...fields.map(({ id, value }) => encodeField(id, value)));
}

function encodeField(id: number, value: Value): Uint8Array {
  if (typeof value === 'bigint' || typeof value === 'number') {
    return BigInt(value) === 0n ? new Uint8Array() : concatBytes(varint(id * 8 + NUMBER), varint(value));
  }
  const bytes = typeof value === 'string' ? utf8ToBytes(value) : value;
  return bytes.length === 0 ? bytes : concatBytes(varint(id * 8 + BYTES), varint(bytes.length), bytes);
}

function varint(value: bigint | number): Uint8Array {
  let rest = BigInt(value);
  if (rest < 0n || rest > MAX_NUMBER) throw new Error('The number is too large for its chain');
  const bytes: number[] = [];
  for (; rest > 127n; rest >>= 7n) bytes.push(Number(rest & 127n) | 128);
  return Uint8Array.from([...bytes, Number(rest)]);
}

/**
 * Decodes a message into the values of each field, keyed by the field's number. Throws if the bytes aren't a complete
 * message.
 */
export function decodeMessage(bytes: Uint8Array): Map<number, (bigint | Uint8Array)[]> {
  let at = 0;
  function readVarint(): bigint {
    for (let value = 0n, shift = 0n; at < bytes.length && shift < 64n; shift += 7n) {
      const byte = bytes[at++] as number;
      value |= BigInt(byte & 127) << shift;
      if (byte < 128) return value;
    }
    throw new Error('A number is cut off');
  }
  function readBytes(): Uint8Array {
    const length = Number(readVarint());
    if (length > bytes.length - at) throw new Error('A field is cut off');
    at += length;
    return bytes.subarray(at - length, at);
  }

  const fields = new Map<number, (bigint | Uint8Array)[]>();
  while (at < bytes.length) {
    const tag = Number(readVarint());
    const id = Math.floor(tag / 8);
    const kind = tag % 8;
    if (id === 0 || (kind !== NUMBER && kind !== BYTES)) throw new Error('Unknown kind of field');
    const values = fields.get(id) ?? [];
    values.push(kind === BYTES ? readBytes() : readVarint());
    fields.set(id, values);
  }
  return fields;
}
