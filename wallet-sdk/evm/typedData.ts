/**
 * Reads structured messages that web pages ask the user to sign (EIP-712). The same pass over the data creates what is
 * signed and what is shown, so that the user sees exactly what is signed. Fields that the types don't name are neither
 * signed nor shown.
 */
import { keccak_256 } from '@noble/hashes/sha3.js';
import { concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { toChecksumAddress } from '../addresses/accounts.ts';

export interface SignedField {
  name: string;
  /** Text values are in quotes, as in JSON. Records and lists contain further fields. */
  value: string | Unlimited | SignedField[];
}

/**
 * An amount without a limit. Where the user confirms the signature, the word "unlimited" is shown for it in the user's
 * language.
 */
export interface Unlimited {
  /** The token's name, or empty if the message doesn't contain it. */
  unlimitedToken: string;
}

export interface TypedMessage {
  type: string;
  message: SignedField[];
  /** Describes the app or contract that the signature is meant for. */
  domain: SignedField[];
  /** The bytes to sign, before they are hashed. */
  content: Uint8Array;
}

type Fields = readonly { name: string; type: string }[];
interface Encoded {
  word: Uint8Array;
  shown: SignedField['value'];
}

const DOMAIN = 'EIP712Domain';
const NAME = /^[A-Za-z_$][\w$]*$/;
const ATOM = /^(string|bool|address|(u?int|bytes)\d*)$/;
/**
 * The most fields that a message may have. Nobody reads more before signing, and a phone would freeze while it draws
 * them.
 */
export const MAX_FIELDS = 2_000;
/** How deep records and lists may be nested. */
const MAX_DEPTH = 32;
/**
 * The number types of token allowances. In fields of these types, the highest possible value means an unlimited
 * allowance, and is shown as such. In other types, the highest value has no special meaning.
 */
const ALLOWANCE_TYPES = ['uint160', 'uint256'];
/**
 * The most characters that the descriptions of all types in a message may have together. Real messages have a few
 * hundred. Each description repeats the types that it uses, so a malicious page could make the descriptions extremely
 * long.
 */
const MAX_TYPE_LETTERS = 50_000;
const refuse = (what: string) => new Error(`The typed data can't be read: ${what}`);

/**
 * Reads a structured message. Returns undefined if the text isn't a structured message, and throws if the message can't
 * be signed.
 */
export function readTypedData(text: string): TypedMessage | undefined {
  const data = parse(text);
  if (!isRecord(data) || !isRecord(data.types) || typeof data.primaryType !== 'string') return undefined;
  const { types, primaryType: type } = data;
  if (type === DOMAIN) throw refuse('it has no message');

  const encodeStruct = createEncoder(types);
  const domain = encodeStruct(DOMAIN, data.domain);
  const message = encodeStruct(type, data.message);
  return {
    type,
    message: message.shown as SignedField[],
    domain: domain.shown as SignedField[],
    content: concatBytes(Uint8Array.of(0x19, 0x01), domain.word, message.word),
  };
}

function createEncoder(types: object) {
  const known = new Map<string, { fields: Fields; hash: Uint8Array }>();
  let typeLetters = 0;
  let count = 0;
  let depth = 0;

  /** Returns the fields and the hash of a type. Each type is read only once, however many values have it. */
  function readType(type: string) {
    const found = known.get(type);
    if (found) return found;
    const text = encodeType(types, type);
    typeLetters += text.length;
    if (typeLetters > MAX_TYPE_LETTERS) throw refuse('its types are too long');
    const read = { fields: fieldsOf(types, type), hash: keccak_256(utf8ToBytes(text)) };
    known.set(type, read);
    return read;
  }

  function within<Result>(encode: () => Result): Result {
    depth += 1;
    if (depth > MAX_DEPTH) throw refuse('it is too deep');
    const result = encode();
    depth -= 1;
    return result;
  }

  function encodeStruct(type: string, value: unknown): Encoded {
    if (!isRecord(value)) throw refuse(`${type} is no record`);
    const { fields, hash } = readType(type);
    const encoded = within(() =>
      fields.map(({ name, type: fieldType }) => {
        if (!Object.hasOwn(value, name)) throw refuse(`${type}.${name} is missing`);
        return { name, ...encodeValue(fieldType, value[name]) };
      }),
    );
    return {
      word: keccak_256(concatBytes(hash, ...encoded.map(({ word }) => word))),
      shown: encoded.map(({ name, shown }) => ({ name, value: shown })),
    };
  }

  function encodeValue(type: string, value: unknown): Encoded {
    count += 1;
    if (count > MAX_FIELDS) throw refuse('it is too long');
    const [, item, length] = /^(.+)\[(\d*)\]$/.exec(type) ?? [];
    if (item) {
      if (!Array.isArray(value) || (length && value.length !== Number(length))) throw refuse(`no ${type}`);
      const items = within(() => value.map((one) => encodeValue(item, one)));
      return {
        word: keccak_256(concatBytes(...items.map(({ word }) => word))),
        shown: items.map(({ shown }, place) => ({ name: String(place + 1), value: shown })),
      };
    }
    return Object.hasOwn(types, type) ? encodeStruct(type, value) : encodeAtom(type, value);
  }

  return encodeStruct;
}

function encodeAtom(type: string, value: unknown): Encoded {
  if (type === 'string' && typeof value === 'string') {
    return { word: keccak_256(utf8ToBytes(value)), shown: JSON.stringify(value) };
  }
  if (type === 'bool' && typeof value === 'boolean') return { word: numberWord(value ? 1n : 0n), shown: String(value) };
  if (type === 'address' && typeof value === 'string') {
    const shown = toChecksumAddress(value);
    return { word: numberWord(BigInt(shown)), shown };
  }
  const [, kind, digits] = /^(uint|int|bytes)([1-9]\d{0,2})?$/.exec(type) ?? [];
  const size = Number(digits ?? 0);
  if (kind === 'bytes' && size <= 32 && typeof value === 'string' && /^0x([\da-f]{2})*$/i.test(value)) {
    const bytes = hexToBytes(value.slice(2));
    if (!size) return { word: keccak_256(bytes), shown: value };
    if (bytes.length === size) return { word: concatBytes(bytes, new Uint8Array(32 - size)), shown: value };
  } else if (kind && kind !== 'bytes' && size && size % 8 === 0 && size <= 256) {
    const number = readNumber(value);
    const [min, end] = kind === 'int' ? [-(2n ** BigInt(size - 1)), 2n ** BigInt(size - 1)] : [0n, 2n ** BigInt(size)];
    if (number !== undefined && number >= min && number < end) {
      const isUnlimited = ALLOWANCE_TYPES.includes(type) && number === end - 1n;
      return {
        word: numberWord(BigInt.asUintN(256, number)),
        shown: isUnlimited ? { unlimitedToken: '' } : String(number),
      };
    }
  }
  throw refuse(`no ${type}`);
}

/** Reads a whole number. Numbers of more than 16 digits come as text, because JSON numbers aren't exact beyond that. */
function readNumber(value: unknown): bigint | undefined {
  const isNumber =
    typeof value === 'string' ? /^(-?\d{1,78}|0x[\da-f]{1,64})$/i.test(value) : Number.isSafeInteger(value);
  return isNumber ? BigInt(value as string | number) : undefined;
}

const numberWord = (value: bigint) => hexToBytes(value.toString(16).padStart(64, '0'));

/**
 * Returns the EIP-712 encoding of a type, such as "Mail(Person from,Person to)Person(string name)": first the type
 * itself, then the types that its fields use, in alphabetical order.
 */
function encodeType(types: object, type: string): string {
  const used = new Set<string>();
  const collect = (name: string) => {
    if (used.has(name) || !Object.hasOwn(types, name)) return;
    used.add(name);
    for (const field of fieldsOf(types, name)) collect(field.type.replace(/\[.*/, ''));
  };
  collect(type);
  used.delete(type);
  return [type, ...[...used].sort()]
    .map((name) => `${name}(${fieldsOf(types, name).map((field) => `${field.type} ${field.name}`)})`)
    .join('');
}

/**
 * Returns the fields of a type. Throws if a name contains special characters, because two different types could then
 * have the same description and the same hash.
 */
function fieldsOf(types: object, type: string): Fields {
  const fields = Object.hasOwn(types, type) && (types as Record<string, unknown>)[type];
  const isField = (field: unknown) =>
    isRecord(field) && NAME.test(String(field.name)) && /^[A-Za-z_$][\w$]*(\[\d*\])*$/.test(String(field.type));
  if (!NAME.test(type) || ATOM.test(type) || !Array.isArray(fields) || !fields.every(isField))
    throw refuse(`no type ${type}`);
  return fields;
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
