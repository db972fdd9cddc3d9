/** Opens the wallet SDK with storage in memory and the sandbox's nodes, for tests and benchmarks. */
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { sha256 as nativeSha256, pbkdf2 } from '@noble/hashes/webcrypto.js';
import { byTicker } from './coins.ts';
import { createWalletSdk } from './sdk.ts';
import type { NodeAddresses, SdkStorage, StretchPin } from './types.ts';

export const PIN = '314159';
export const WORDS = `${'abandon '.repeat(11)}about`;

export function storageOver(values: Map<string, string>): SdkStorage {
  return {
    get: async (key) => values.get(key) ?? null,
    set: async (key, value) => void values.set(key, value),
    remove: async (key) => void values.delete(key),
  };
}

/** Returns the URLs of the sandbox's nodes. `url` is the URL of the sandbox itself. */
export const nodesOf = (url: string): NodeAddresses => ({
  ...byTicker((ticker) => `${url}/node/${ticker.toLowerCase()}`),
  TRX: `${url}/node/tron/wallet`,
  services: `${url}/services`,
});

interface TestDevice {
  storage?: SdkStorage;
  /** Name of the simulated device, from which its secret is derived. */
  device?: string;
  stretchPin?: StretchPin;
  url?: string;
  fetch?: typeof fetch;
}

export function openWallet(options: TestDevice = {}) {
  const { storage = storageOver(new Map()), device = 'one', url = '' } = options;
  return createWalletSdk({
    storage,
    deviceSecret: { derive: async (input) => hmac(sha256, utf8ToBytes(device), input) },
    stretchPin:
      options.stretchPin ?? ((pin, salt, iterations) => pbkdf2(nativeSha256, pin, salt, { c: iterations, dkLen: 32 })),
    fetch: options.fetch ?? fetch,
    nodes: nodesOf(url),
  });
}
