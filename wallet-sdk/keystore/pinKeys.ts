/**
 * The key that encrypts the key store: the PIN, stretched, goes through the device's secret. Six digits alone are a
 * million guesses; with the secret a copied file is worthless, and the stretching slows who has the device too.
 */
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { randomBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { equalBytes } from '@scure/btc-signer/utils.js';
import type { DeviceSecret, StretchPin } from '../types.ts';

/** How a key store's key was made; stored with it. */
export interface Stretching {
  salt: string;
  iterations: number;
}

/** Half a second on a slow phone, where the platform computes. */
const ITERATIONS = 600_000;
const KEPT_FOR = 30_000;

export const newStretching = (): Stretching => ({ salt: base64.encode(randomBytes(16)), iterations: ITERATIONS });

/** Phones stretched a PIN three hundred times less before they could compute natively. */
export const isOutdated = ({ iterations }: Stretching) => iterations < ITERATIONS;

/** Keeps the latest key that proved right for a short time, so that a row of operations stretches the PIN once. */
export function createPinKeys(deviceSecret: DeviceSecret, stretchPin: StretchPin) {
  let kept: { salt: string; key: Uint8Array; proof: Uint8Array } | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const proofOf = (pin: string, key: Uint8Array) => hmac(sha256, key, utf8ToBytes(pin));

  return {
    async derive(pin: string, { salt, iterations }: Stretching): Promise<Uint8Array> {
      if (kept?.salt === salt && equalBytes(kept.proof, proofOf(pin, kept.key))) return kept.key;
      return deviceSecret.derive(await stretchPin(pin, base64.decode(salt), iterations));
    },

    keep(pin: string, { salt }: Stretching, key: Uint8Array) {
      clearTimeout(timer);
      kept = { salt, key, proof: proofOf(pin, key) };
      timer = setTimeout(() => this.forget(), KEPT_FOR);
      // Node would wait for it before it ends. Elsewhere a timer is a number.
      Object(timer).unref?.();
    },

    forget() {
      kept = undefined;
    },
  };
}
