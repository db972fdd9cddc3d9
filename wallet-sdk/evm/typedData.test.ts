/*
 * Checks which structured messages (EIP-712) `readTypedData` accepts, what it shows of them and
 * which bytes it returns for signing. Messages go in as JSON text, and the hash of the returned
 * content is compared with a fixed value or with the result of ethers. Text of another kind must
 * give undefined, while a structured message that is faulty or too large must throw.
 */
import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { TypedDataEncoder } from 'ethers';
import { expect, test } from 'vitest';
import { readTypedData, type TypedMessage } from './typedData.ts';

/**
 * The mixture of capital and small letters is each address's checksum, so changing the case of a
 * letter here breaks the tests.
 */
const COW = '0xCD2a3d9F938E13CD947Ec05AbC7FE734Df8DD826';
const BOB = '0xbBbBBBBbbBBBbbbBbbBbbbbBBbBbbbbBbBbbBBbB';
const VERIFIER = '0xCcCCccccCCCCcCCCCCCcCcCccCcCCCcCcccccccC';
/**
 * The order of these fields is part of the hashed type description, so another order would change
 * the expected hash.
 */
const DOMAIN_TYPE = [
  { name: 'name', type: 'string' },
  { name: 'version', type: 'string' },
  { name: 'chainId', type: 'uint256' },
  { name: 'verifyingContract', type: 'address' },
];

/** The example from EIP-712. */
const MAIL = {
  types: {
    EIP712Domain: DOMAIN_TYPE,
    Person: [
      { name: 'name', type: 'string' },
      { name: 'wallet', type: 'address' },
    ],
    Mail: [
      { name: 'from', type: 'Person' },
      { name: 'to', type: 'Person' },
      { name: 'contents', type: 'string' },
    ],
  },
  primaryType: 'Mail',
  domain: { name: 'Ether Mail', version: '1', chainId: 1, verifyingContract: VERIFIER },
  message: { from: { name: 'Cow', wallet: COW }, to: { name: 'Bob', wallet: BOB }, contents: 'Hello, Bob!' },
};

/**
 * `content` is not hashed yet, because `sign` in transaction.ts applies keccak_256 itself. If
 * `read` is undefined, keccak_256 throws and the test fails.
 */
const digestOf = (read: TypedMessage | undefined) => bytesToHex(keccak_256(read?.content as Uint8Array));

test('the example of EIP-712 has the right hash, and everything that is signed is shown', () => {
  // `Mail` doesn't declare the field `unsigned`, so it must neither change the example's hash nor
  // appear among the fields shown.
  const read = readTypedData(JSON.stringify({ ...MAIL, message: { ...MAIL.message, unsigned: 'harmless' } }));
  expect(digestOf(read)).toBe('be609aee343fb3c4b28e1df9e632fca64fcfaede20f02e86244efddf30957bd2');
  expect(read).toMatchObject({
    type: 'Mail',
    message: [
      { name: 'from', value: [{ value: '"Cow"' }, { name: 'wallet', value: COW }] },
      { name: 'to', value: [{ value: '"Bob"' }, { name: 'wallet', value: BOB }] },
      { name: 'contents', value: '"Hello, Bob!"' },
    ],
  });
  expect(read?.message).toHaveLength(3);
});

test('fields of every type are signed as other libraries sign them', () => {
  // `Order` reaches `Apiece` only through `Part`, but the standard sorts referenced types by name,
  // so `Apiece` has to come first in the hashed description. The numbers include both ends of
  // int16, the lowest int256 and the highest uint256.
  const data = {
    types: {
      EIP712Domain: [{ name: 'name', type: 'string' }],
      Part: [
        { name: 'sizes', type: 'int16[2][]' },
        { name: 'pieces', type: 'Apiece[]' },
      ],
      Apiece: [{ name: 'name', type: 'string' }],
      Order: [
        { name: 'part', type: 'Part' },
        { name: 'least', type: 'int256' },
        { name: 'most', type: 'uint256' },
        { name: 'small', type: 'uint8' },
        { name: 'hash', type: 'bytes32' },
        { name: 'mark', type: 'bytes3' },
        { name: 'data', type: 'bytes' },
        { name: 'flags', type: 'bool[]' },
        { name: 'none', type: 'string[]' },
        { name: 'text', type: 'string' },
      ],
    },
    primaryType: 'Order',
    domain: { name: 'Ünï 🐮' },
    message: {
      part: {
        sizes: [
          [-1, '32767'],
          [-32768, 0],
        ],
        pieces: [{ name: 'one' }, { name: '' }],
      },
      least: String(-(2n ** 255n)),
      most: String(2n ** 256n - 1n),
      small: '0xff',
      hash: `0x${'ab'.repeat(32)}`,
      mark: '0x010203',
      data: '0x',
      flags: [true, false],
      none: [],
      text: 'a\nb',
    },
  };
  // ethers derives the domain's type from the domain itself, and takes as primary type the one
  // that no other type refers to. With `EIP712Domain` left in, there would be two candidates.
  const { EIP712Domain, ...types } = data.types;
  expect(`0x${digestOf(readTypedData(JSON.stringify(data)))}`).toBe(
    TypedDataEncoder.hash(data.domain, types, data.message),
  );
});

test('an unlimited allowance is shown as such, other large numbers as they are', () => {
  const largest = (bits: bigint) => String(2n ** bits - 1n);
  const unlimited = { unlimitedToken: '' };
  // Type and value decide together: 2^160 - 1 is unlimited in a uint160 but an ordinary number in
  // a uint256, and 2^256 - 2 is one too low.
  const fields = [
    { type: 'uint256', value: largest(256n), shown: unlimited },
    { type: 'uint160', value: largest(160n), shown: unlimited },
    { type: 'uint256', value: String(2n ** 256n - 2n), shown: String(2n ** 256n - 2n) },
    { type: 'uint256', value: largest(160n), shown: largest(160n) },
    { type: 'uint48', value: largest(48n), shown: largest(48n) },
  ];
  const data = {
    types: { EIP712Domain: [], Permit: fields.map(({ type }, place) => ({ name: `n${place}`, type })) },
    primaryType: 'Permit',
    domain: {},
    message: Object.fromEntries(fields.map(({ value }, place) => [`n${place}`, value])),
  };
  expect(readTypedData(JSON.stringify(data))?.message.map(({ value }) => value)).toEqual(
    fields.map(({ shown }) => shown),
  );
});

test("other text isn't read as a structured message, and a message that can't be shown as it is signed is refused", () => {
  // These give undefined instead of an error, which lets a caller tell other text from a faulty
  // message.
  for (const text of ['hello', '{}', '[]', 'null', '{"types":{}}', '{"types":[],"primaryType":"Mail"}']) {
    expect(readTypedData(text), text).toBeUndefined();
  }
  // Reduces `Mail` to a single field and leaves the rest of the example valid, so that the field
  // is the only reason for a refusal.
  const withField = (type: string, value: unknown, name = 'value') => ({
    ...MAIL,
    types: { ...MAIL.types, Mail: [{ name, type }] },
    message: { [name]: value },
  });
  // 2 ** 60 is above 2^53 - 1, where JSON numbers lose digits, so it is refused even though this
  // value happens to be exact; large numbers have to come as text. The field name with a bracket
  // would turn the hashed description into `Mail(uint8 value)Other(uint8 x)`, which reads like two
  // types.
  const refused: Record<string, object> = {
    'a missing field': { ...MAIL, message: { from: MAIL.message.from } },
    'an unknown type': withField('Order', {}),
    'no message': { ...MAIL, primaryType: 'EIP712Domain' },
    'no domain': { ...MAIL, types: { Mail: [] } },
    'a number outside the range of its type': withField('uint8', 256),
    'a negative number in an unsigned type': withField('uint8', -1),
    'a number that JSON has rounded': withField('uint256', 2 ** 60),
    'text in a boolean field': withField('bool', 'false'),
    'a wrong checksum': withField('address', COW.replace('CD', 'cD')),
    'bytes of the wrong length': withField('bytes4', '0x0102'),
    'a list of the wrong length': withField('uint8[2]', [1]),
    'a custom type with the name of a built-in type': {
      ...withField('address', { a: 'x' }),
      types: { ...MAIL.types, Mail: [{ name: 'value', type: 'address' }], address: [{ name: 'a', type: 'string' }] },
    },
    'a field name with special characters': withField('uint8', 1, 'value)Other(uint8 x'),
    'a number type of an impossible size': withField('uint7', 1),
  };
  for (const [fault, data] of Object.entries(refused)) {
    expect(() => readTypedData(JSON.stringify(data)), fault).toThrow();
  }
});

test('a message so large that it would freeze the wallet is refused at once', () => {
  // Builds 900 types, each with one field of the next type; `T900` below ends the chain. `nested`
  // wraps an empty object 900 times to match it.
  const chain = Array.from({ length: 900 }, (_, at) => [`T${at}`, [{ name: 'a', type: `T${at + 1}` }]]);
  const nested = chain.reduce((value: object) => ({ a: value }), {});
  // `Tree` refers to itself, so one short type allows any depth. Here 40 wrappings around the
  // innermost object make 41 levels.
  const lists = Array.from({ length: 40 }).reduce((value: object) => ({ a: [value] }), { a: [] });
  const types = {
    EIP712Domain: [],
    Many: [{ name: 'a', type: 'string[]' }],
    Tree: [{ name: 'a', type: 'Tree[]' }],
    ...Object.fromEntries(chain),
    T900: [],
  };
  // Returns a function because `toThrow` has to make the call itself to catch the error.
  const read = (primaryType: string, message: object) => () =>
    readTypedData(JSON.stringify({ types, primaryType, domain: {}, message }));
  expect(read('T0', nested)).toThrow('too long');
  expect(read('Many', { a: Array(2_001).fill('') })).toThrow('too long');
  expect(read('Tree', lists)).toThrow('too deep');
  // Shows that a long list as such is allowed: 1,900 entries pass and 2,001 don't, so the limit
  // must stay between them.
  expect(read('Many', { a: Array(1_900).fill('') })()?.type).toBe('Many');
});
