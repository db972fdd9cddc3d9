/**
 * Derives the key that encrypts the key store. The PIN is stretched (made slow to guess) and then combined with the
 * device's secret. Six digits alone could be guessed with a million attempts. Without the device's secret, a copied
 * file is worthless. An attacker who has the device too is slowed down by the stretching.
 */
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { randomBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { equalBytes } from '@scure/btc-signer/utils.js';
import type { DeviceSecret, StretchPin } from '../types.ts';

/** How a PIN was stretched. This is stored with the key store, because opening it needs the same values. */
export interface Stretching {
  salt: string;
  iterations: number;
}

/** How often the PIN is hashed. This takes half a second on a slow phone with the native implementation. */
const ITERATIONS = 600_000;
const KEPT_FOR = 30_000;

export const newStretching = (): Stretching => ({ salt: base64.encode(randomBytes(16)), iterations: ITERATIONS });

/**
 * Returns whether a PIN was stretched with fewer iterations than today. Before the app had a native implementation,
 * phones used only 2,000.
 */
export const isOutdated = ({ iterations }: Stretching) => iterations < ITERATIONS;

/**
 * Keeps the last correct key in memory for a short time, so that several operations in a row stretch the PIN only once.
 */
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
      // Without `unref`, Node would wait for this timer before it exits. On other platforms a timer is a number and has
      // no `unref`.
      Object(timer).unref?.();
    },

    forget() {
      kept = undefined;
    },
  };
}
