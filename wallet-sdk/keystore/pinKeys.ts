/**
 * The key that encrypts the key store: the PIN, stretched, goes through the device's secret. Six digits alone are a
 * million guesses; with the secret a copied file is worthless, and the stretching slows who has the device too.
 */
import { hmac } from '@noble/hashes/hmac.js';
import { pbkdf2Async } from '@noble/hashes/pbkdf2.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { randomBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { pbkdf2 as pbkdf2Native, sha256 as sha256Native } from '@noble/hashes/webcrypto.js';
import { base64 } from '@scure/base';
import { equalBytes } from '@scure/btc-signer/utils.js';
import type { DeviceSecret } from '../types.ts';

/** How a key store's key was made; stored with it. */
export interface Stretching {
  salt: string;
  iterations: number;
}

/** Each takes a few tenths of a second: where the platform computes, and where JavaScript has to, on a phone. */
const ITERATIONS = { native: 600_000, script: 2_000 };
const KEPT_FOR = 30_000;

const isNative = () => globalThis.crypto.subtle !== undefined;

export const newStretching = (): Stretching => ({
  salt: base64.encode(randomBytes(16)),
  iterations: isNative() ? ITERATIONS.native : ITERATIONS.script,
});

/** Keeps the latest key that proved right for a short time, so that a row of operations stretches the PIN once. */
export function createPinKeys(deviceSecret: DeviceSecret) {
  let kept: { salt: string; key: Uint8Array; proof: Uint8Array } | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const proofOf = (pin: string, key: Uint8Array) => hmac(sha256, key, utf8ToBytes(pin));

  return {
    async derive(pin: string, { salt, iterations }: Stretching): Promise<Uint8Array> {
      if (kept?.salt === salt && equalBytes(kept.proof, proofOf(pin, kept.key))) return kept.key;
      const options = { c: iterations, dkLen: 32 };
      return deviceSecret.derive(
        await (isNative()
          ? pbkdf2Native(sha256Native, pin, base64.decode(salt), options)
          : pbkdf2Async(sha256, pin, base64.decode(salt), options)),
      );
    },

    keep(pin: string, { salt }: Stretching, key: Uint8Array) {
      clearTimeout(timer);
      kept = { salt, key, proof: proofOf(pin, key) };
      timer = setTimeout(() => this.forget(), KEPT_FOR);
      // Node would wait for it before it ends.
      timer.unref?.();
    },

    forget() {
      kept = undefined;
    },
  };
}
