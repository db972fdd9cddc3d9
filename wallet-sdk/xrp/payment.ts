/** Encodes and signs payments on the XRP Ledger. */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { sha512 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import * as P from 'micro-packed';
import { decodeXrpAddress } from '../addresses/accounts.ts';

/** Encodes a field: the code that identifies it, followed by its value. */
function field<Value>(code: string, value: P.CoderType<Value>): P.CoderType<Value> {
  const name = P.magicBytes(hexToBytes(code));
  return P.wrap({
    encodeStream(writer, content: Value) {
      name.encodeStream(writer, undefined);
      value.encodeStream(writer, content);
    },
    decodeStream(reader) {
      name.decodeStream(reader);
      return value.decodeStream(reader);
    },
  });
}

const optional = <Value>(code: string, value: P.CoderType<Value>) =>
  P.optional(P.flag(hexToBytes(code)) as P.CoderType<boolean>, value);

/**
 * An amount has 8 bytes for XRP, and 48 for a token, because the token's currency and issuer follow. The first bit is
 * set for tokens.
 */
const amount: P.CoderType<Uint8Array> = P.wrap({
  encodeStream: (writer, value: Uint8Array) => writer.bytes(value),
  decodeStream: (reader) => reader.bytes(reader.byte(true) & 0x80 ? 48 : 8),
});

/** The ledger requires the fields in this order. */
const Payment = P.struct({
  type: P.magicBytes(hexToBytes('120000')),
  sequence: field('24', P.U32BE),
  destinationTag: optional('2e', P.U32BE),
  lastLedger: field('201b', P.U32BE),
  amount: field('61', amount),
  fee: field('68', P.U64BE),
  publicKey: optional('73', P.bytes(P.U8)),
  signature: optional('74', P.bytes(P.U8)),
  account: field('81', P.bytes(P.U8)),
  destination: field('83', P.bytes(P.U8)),
});

export interface PaymentDetails {
  sequence: number;
  destinationTag?: number;
  /** The number of the last ledger that may contain the payment. */
  lastLedger: number;
  amount: Uint8Array;
  /** In drops, the base unit of XRP. */
  fee: bigint;
  account: Uint8Array;
  destination: Uint8Array;
}

export const encodePayment = (details: PaymentDetails) => Payment.encode({ ...details, fee: details.fee | POSITIVE });

/** Returns the sender's account, the payment's sequence number, and the last ledger that may contain the payment. */
export const readPlace = (payment: Uint8Array): Pick<PaymentDetails, 'account' | 'sequence' | 'lastLedger'> =>
  Payment.decode(payment);

/** Signs a payment. Throws if the bytes aren't a payment. */
export function signPayment(unsigned: Uint8Array, key: Uint8Array): { raw: Uint8Array; signature: Uint8Array } {
  const payment = { ...Payment.decode(unsigned), publicKey: secp256k1.getPublicKey(key) };
  const signature = secp256k1.sign(hashHalf('STX\0', Payment.encode(payment)), key, { prehash: false, format: 'der' });
  return { raw: Payment.encode({ ...payment, signature }), signature };
}

export const transactionId = (signed: Uint8Array) => bytesToHex(hashHalf('TXN\0', signed)).toUpperCase();

const hashHalf = (purpose: string, bytes: Uint8Array) =>
  sha512(concatBytes(utf8ToBytes(purpose), bytes)).subarray(0, 32);

const POSITIVE = 1n << 62n;
const MAX_DROPS = 10n ** 17n;

export function coinAmount(drops: bigint): Uint8Array {
  if (drops > MAX_DROPS) throw new Error('There are not that many XRP');
  return P.U64BE.encode(drops | POSITIVE);
}

/** The wallet counts tokens in millionths of a token. The ledger itself stores 16 digits and an exponent. */
export const TOKEN_DECIMALS = 6;

/**
 * Encodes an amount of a token. `token` is its currency and its issuer, such as
 * "USD.rvYAfWj5gh67oV6fW32ZzP3Aw4Eubs59B".
 */
export function tokenAmount(units: bigint, token: string): Uint8Array {
  const [, currency = '', issuer = ''] = /^([\dA-F]{40}|[\x21-\x7e]{3})\.(r\w+)$/.exec(token) ?? [];
  const code =
    currency.length === 3
      ? concatBytes(new Uint8Array(12), utf8ToBytes(currency), new Uint8Array(5))
      : hexToBytes(currency);
  const digits = String(units).replace(/0+$/, '');
  if (!issuer || units === 0n || digits.length > 16) throw new Error('The XRP Ledger has no such amount of a token');
  const exponent = String(units).length - 16 - TOKEN_DECIMALS;
  const number = (1n << 63n) | POSITIVE | (BigInt(exponent + 97) << 54n) | BigInt(digits.padEnd(16, '0'));
  return concatBytes(P.U64BE.encode(number), code, decodeXrpAddress(issuer).account);
}
