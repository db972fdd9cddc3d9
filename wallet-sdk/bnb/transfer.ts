/**
 * Encodes and signs transfers on the BNB Beacon Chain. Their format, Amino, is Protocol Buffers with a prefix for the
 * type of each message.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { equalBytes } from '@scure/btc-signer/utils.js';
import { bnbAddress } from '../addresses/accounts.ts';
import { decodeMessage, encodeMessage } from '../protobuf.ts';

export interface BnbTransfer {
  from: Uint8Array;
  to: Uint8Array;
  /** Symbol of the coin or token. */
  asset: string;
  amount: bigint;
  memo: string;
  accountNumber: bigint;
  sequence: bigint;
}

const TRANSACTION = { message: 1, signature: 2, memo: 3 };
const SEND = { input: 1, output: 2 };
const SIDE = { address: 1, coin: 2 };
const COIN = { asset: 1, amount: 2 };
const SIGNATURE = { publicKey: 1, signature: 2, accountNumber: 3, sequence: 4 };
const MARKS = {
  transaction: hexToBytes('f0625dee'),
  send: hexToBytes('2a2c87fa'),
  publicKey: hexToBytes('eb5ae98721'),
};

/** Encodes a transfer. Without `proof`, the result is the unsigned transfer. */
export function encodeTransfer(transfer: BnbTransfer, proof?: { publicKey: Uint8Array; signature: Uint8Array }) {
  const { from, to, asset, amount, memo, accountNumber, sequence } = transfer;
  const coin = encodeMessage(COIN, { asset, amount });
  const input = encodeMessage(SIDE, { address: from, coin });
  const output = encodeMessage(SIDE, { address: to, coin });
  const publicKey = proof && concatBytes(MARKS.publicKey, proof.publicKey);
  const content = encodeMessage(TRANSACTION, {
    message: concatBytes(MARKS.send, encodeMessage(SEND, { input, output })),
    signature: encodeMessage(SIGNATURE, { publicKey, signature: proof?.signature, accountNumber, sequence }),
    memo,
  });
  return encodeMessage(WHOLE, { content: concatBytes(MARKS.transaction, content) }).subarray(1);
}

/**
 * An encoded transaction begins with its length, but without a field number. To get this form, the transaction is
 * encoded as field 1 of a message, and the first byte, which contains the field number, is removed.
 */
const WHOLE = { content: 1 };
const WHOLE_TAG = Uint8Array.of(0x0a);

/** Decodes an unsigned transfer. Throws on any other bytes. */
export function decodeTransfer(raw: Uint8Array): BnbTransfer {
  const transfer = readTransfer(raw);
  if (!equalBytes(encodeTransfer(transfer), raw)) throw new Error('Not a BNB transfer');
  return transfer;
}

/** Decodes a transfer, signed or not. */
export function readTransfer(raw: Uint8Array): BnbTransfer {
  const field = (message: Uint8Array, id: number) => decodeMessage(message).get(id)?.[0];
  const bytes = (message: Uint8Array, id: number) => {
    const value = field(message, id) ?? new Uint8Array();
    if (typeof value === 'bigint') throw new Error('Not a BNB transfer');
    return value;
  };
  const number = (message: Uint8Array, id: number) => BigInt(field(message, id)?.toString() || 0);
  const text = (message: Uint8Array, id: number) => new TextDecoder().decode(bytes(message, id));

  const content = bytes(concatBytes(WHOLE_TAG, raw), WHOLE.content).subarray(MARKS.transaction.length);
  const send = bytes(content, TRANSACTION.message).subarray(MARKS.send.length);
  const input = bytes(send, SEND.input);
  const output = bytes(send, SEND.output);
  const coin = bytes(input, SIDE.coin);
  const signature = bytes(content, TRANSACTION.signature);
  return {
    from: bytes(input, SIDE.address),
    to: bytes(output, SIDE.address),
    asset: text(coin, COIN.asset),
    amount: number(coin, COIN.amount),
    memo: text(content, TRANSACTION.memo),
    accountNumber: number(signature, SIGNATURE.accountNumber),
    sequence: number(signature, SIGNATURE.sequence),
  };
}

export function signTransfer(transfer: BnbTransfer, key: Uint8Array, chainId: string) {
  const signature = secp256k1.sign(utf8ToBytes(signedText(transfer, chainId)), key);
  return { raw: encodeTransfer(transfer, { publicKey: secp256k1.getPublicKey(key), signature }), signature };
}

/**
 * Returns the JSON text that is signed. To check the signature, nodes create this text from the transfer themselves, so
 * each name and each escaped character has to match.
 */
function signedText({ from, to, asset, amount, memo, accountNumber, sequence }: BnbTransfer, chainId: string): string {
  const side = (address: Uint8Array) =>
    `{"address":"${bnbAddress(address)}","coins":[{"amount":${amount},"denom":${json(asset)}}]}`;
  const message = `{"inputs":[${side(from)}],"outputs":[${side(to)}]}`;
  return `{"account_number":"${accountNumber}","chain_id":"${chainId}","data":null,"memo":${json(memo)},"msgs":[${message}],"sequence":"${sequence}","source":"0"}`;
}

const json = (text: string) =>
  JSON.stringify(text).replace(
    /[<>&\u2028\u2029]/g,
    (letter) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );

export const transactionId = (signed: Uint8Array) => bytesToHex(sha256(signed)).toUpperCase();
