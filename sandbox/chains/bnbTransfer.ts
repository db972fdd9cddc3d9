/** Reads signed transfers of the BNB Beacon Chain: Protocol Buffers messages with a prefix for each type. */
import { createHash } from 'node:crypto';
import { bech32 } from 'bech32';
import protobuf from 'protobufjs';
import * as secp256k1 from 'tiny-secp256k1';
import { Refusal } from './refusal.ts';

/**
 * Part of the text that `signedText` rebuilds, so a signature made for another chain id fails
 * verification.
 */
export const CHAIN_ID = 'Binance-Chain-Tigris';

/**
 * The field numbers and types define the accepted bytes. `read` encodes each decoded message again
 * with this schema, so changing a field can make valid transfers fail as not canonical.
 */
const SCHEMA = `
  syntax = "proto3";
  message Transaction {
    repeated bytes msgs = 1;
    repeated Signature signatures = 2;
    string memo = 3;
    int64 source = 4;
    bytes data = 5;
  }
  message Signature { bytes publicKey = 1; bytes signature = 2; int64 accountNumber = 3; int64 sequence = 4; }
  message Send { repeated Side inputs = 1; repeated Side outputs = 2; }
  message Side { bytes address = 1; repeated Coin coins = 2; }
  message Coin { string denom = 1; int64 amount = 2; }
`;
/**
 * Each mark is lower-case hexadecimal, as `toString('hex')` writes it, with two digits per byte.
 * Dividing its length by 2 gives the bytes to skip: 4 for a transaction or a send, 5 for a key.
 */
const TRANSACTION_MARK = 'f0625dee';
const SEND_MARK = '2a2c87fa';
const KEY_MARK = 'eb5ae98721';

interface Side {
  address: Uint8Array;
  coins: { denom: string; amount: string }[];
}

export interface BnbTransfer {
  hash: string;
  from: string;
  to: string;
  symbol: string;
  amount: bigint;
  memo: string;
  accountNumber: number;
  sequence: number;
}

export const toAddress = (bytes: Uint8Array) => bech32.encode('bnb', bech32.toWords(bytes));

/**
 * `decodeUnsafe` returns undefined for malformed text instead of throwing, so the prefix
 * comparison gives false and the words are never read.
 */
export function isAddress(text: string): boolean {
  const decoded = bech32.decodeUnsafe(text);
  return decoded?.prefix === 'bnb' && bech32.fromWords(decoded.words).length === 20;
}

const refuse = (code: number, message: string) => new Refusal(message, code);

export function createTransferReader() {
  const { root } = protobuf.parse(SCHEMA);

  /**
   * Decodes a message. Throws if the prefix of the message's type is missing, or if the bytes aren't in the canonical
   * encoding.
   */
  function read<T>(type: string, bytes: Buffer, mark: string): T {
    const message = root.lookupType(type);
    const marked = bytes.subarray(0, mark.length / 2).toString('hex') === mark;
    const content = bytes.subarray(mark.length / 2);
    const decoded = message.decode(content);
    // Decoding tolerates several encodings of one value: the varint bytes 81 00 read as 1, but are
    // written back as 01. Comparing the bytes rejects such variants, which would otherwise give
    // the same transfer a second hash.
    if (!marked || !content.equals(message.encode(decoded).finish())) throw new Error('not canonical');
    // Fields left out of the bytes come back as '0', '' or [], so a sequence of 0 is still present
    // for the signed text. 64-bit integers become decimal strings, which keep all their digits.
    return message.toObject(decoded, { longs: String, defaults: true, arrays: true }) as T;
  }

  function readParts(hex: string) {
    const whole = Buffer.from(hex, 'hex');
    const reader = protobuf.Reader.create(whole);
    const length = reader.uint32();
    // The transaction starts with a varint that counts the bytes after it. If 200 bytes follow,
    // the varint takes 2 bytes, `reader.pos` is 2 and the whole must be 202 bytes long.
    if (reader.pos + length !== whole.length) throw new Error('wrong length');
    const { msgs, signatures, memo, source } = read<{
      msgs: Uint8Array[];
      signatures: { publicKey: Uint8Array; signature: Uint8Array; accountNumber: string; sequence: string }[];
      memo: string;
      source: string;
    }>('Transaction', whole.subarray(reader.pos), TRANSACTION_MARK);
    const message = msgs[0];
    const signature = signatures[0];
    if (msgs.length !== 1 || signatures.length !== 1 || !message || !signature) throw new Error('not one transfer');
    const send = read<{ inputs: Side[]; outputs: Side[] }>('Send', Buffer.from(message), SEND_MARK);
    return { send, signature, memo, source, hash: createHash('sha256').update(whole).digest('hex').toUpperCase() };
  }

  /** Reads a signed transfer. Throws a `Refusal` if the transfer can't be read or isn't signed by its sender. */
  return (hex: string): BnbTransfer => {
    let parts: ReturnType<typeof readParts>;
    try {
      // Any failure while decoding becomes the same refusal, with code 2. The checks below rely on
      // complete parts and run in order, so unequal sides are reported with code 6 even if the
      // signature is also wrong.
      parts = readParts(hex);
    } catch {
      throw refuse(2, 'error decoding transaction');
    }
    const { send, signature, memo, source, hash } = parts;
    const input = send.inputs[0];
    const output = send.outputs[0];
    const coin = input?.coins[0];
    const received = output?.coins[0];
    const isPlain = [send.inputs, send.outputs, input?.coins, output?.coins].every((list) => list?.length === 1);
    // Both coins come from the same schema and so have their keys in the same order, which makes
    // the JSON texts comparable. Sending 5 and receiving 4 of a symbol is refused, as is a
    // different symbol.
    if (!isPlain || !input || !output || !coin || JSON.stringify(coin) !== JSON.stringify(received)) {
      throw refuse(6, 'sum of inputs does not equal sum of outputs');
    }

    const key = Buffer.from(signature.publicKey);
    const publicKey = key.subarray(KEY_MARK.length / 2);
    const isMarked = key.toString('hex').startsWith(KEY_MARK) && secp256k1.isPointCompressed(publicKey);
    const text = signedText(send, { ...signature, memo, source });
    const digest = createHash('sha256').update(text).digest();
    // A valid signature only proves that the holder of this key signed. Hashing the key to an
    // address and comparing it with the input ties the signature to the account that pays.
    const isOwn = isMarked && toAddress(hash160(publicKey)) === toAddress(input.address);
    // The order matters: `verify` throws on a malformed key or a signature of the wrong length, so
    // both are ruled out first. Its last argument asks for strict checking, which refuses the
    // high-S twin of a valid signature.
    if (
      !isOwn ||
      signature.signature.length !== 64 ||
      !secp256k1.verify(digest, publicKey, signature.signature, true)
    ) {
      throw refuse(4, 'signature verification failed');
    }
    return {
      hash,
      from: toAddress(input.address),
      to: toAddress(output.address),
      symbol: coin.denom,
      amount: BigInt(coin.amount),
      memo,
      accountNumber: Number(signature.accountNumber),
      sequence: Number(signature.sequence),
    };
  };
}

const hash160 = (bytes: Uint8Array) =>
  createHash('ripemd160').update(createHash('sha256').update(bytes).digest()).digest();

/**
 * Returns the text that the sender has signed: JSON with sorted keys and no spaces. Some characters are escaped as in
 * Go, the language of the chain's nodes.
 */
function signedText(
  { inputs, outputs }: { inputs: Side[]; outputs: Side[] },
  { accountNumber, sequence, memo, source }: { accountNumber: string; sequence: string; memo: string; source: string },
): string {
  const write = ({ address, coins }: Side) => ({
    address: toAddress(address),
    coins: coins.map(({ denom, amount }) => ({ amount: Number(amount), denom })),
  });
  // `JSON.stringify` keeps the order in which properties are written, so they must stay sorted
  // here and in `write`. Another order changes the digest, and valid signatures no longer verify.
  const document = {
    account_number: accountNumber,
    chain_id: CHAIN_ID,
    data: null,
    memo,
    msgs: [{ inputs: inputs.map(write), outputs: outputs.map(write) }],
    sequence,
    source,
  };
  const escaped = (letter: string) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`;
  return JSON.stringify(document).replace(/[<>&\u2028\u2029]/g, escaped);
}
