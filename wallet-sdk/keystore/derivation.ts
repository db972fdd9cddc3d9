/**
 * Derives a private key from a seed (BIP-32). Calculating public keys takes most of the time on a phone. General
 * libraries calculate a public key at every step of the path. This code does so only at the steps where the standard
 * needs it.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { hmac } from '@noble/hashes/hmac.js';
import { sha512 } from '@noble/hashes/sha2.js';
import { concatBytes, createView, utf8ToBytes } from '@noble/hashes/utils.js';

const { Fn } = secp256k1.Point;
const HARDENED = 2 ** 31;

/** `path` is a text such as "44'/195'/0'"; a leading "m/" is allowed. */
export function derivePrivateKey(seed: Uint8Array, path: string): Uint8Array {
  let node = hmac(sha512, utf8ToBytes('Bitcoin seed'), seed);
  for (const step of parsePath(path)) {
    const key = node.subarray(0, 32);
    const chainCode = node.subarray(32);
    const parent = step < HARDENED ? secp256k1.getPublicKey(key) : concatBytes(Uint8Array.of(0), key);
    const child = hmac(sha512, chainCode, concatBytes(parent, uint32(step)));
    child.set(Fn.toBytes(Fn.create(Fn.fromBytes(child.subarray(0, 32)) + Fn.fromBytes(key))));
    node = child;
  }
  return node.slice(0, 32);
}

function parsePath(path: string): number[] {
  if (!/^(m\/)?\d{1,10}'?(\/\d{1,10}'?){0,9}$/.test(path)) throw new Error('Not a derivation path');
  return path
    .replace('m/', '')
    .split('/')
    .map((step) => {
      const index = Number.parseInt(step, 10);
      if (index >= HARDENED) throw new Error('Not a derivation path');
      return step.endsWith("'") ? index + HARDENED : index;
    });
}

function uint32(value: number): Uint8Array {
  const bytes = new Uint8Array(4);
  createView(bytes).setUint32(0, value);
  return bytes;
}
