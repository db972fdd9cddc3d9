/** The wallet SDK on plain objects and the sandbox's nodes, for tests and measurements. */
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { createWalletSdk } from './sdk.ts';
import type { SdkStorage } from './types.ts';

export const PIN = '314159';
export const WORDS = `${'abandon '.repeat(11)}about`;

export function storageOver(values: Map<string, string>): SdkStorage {
  return {
    get: async (key) => values.get(key) ?? null,
    set: async (key, value) => void values.set(key, value),
    remove: async (key) => void values.delete(key),
  };
}

export interface TestDevice {
  storage?: SdkStorage;
  /** Its secret follows from its name. */
  device?: string;
  /** Address of the sandbox. */
  url?: string;
  fetch?: typeof fetch;
}

export function openWallet({
  storage = storageOver(new Map()),
  device = 'one',
  url = '',
  ...options
}: TestDevice = {}) {
  const node = (name: string) => `${url}/node/${name}`;
  return createWalletSdk({
    storage,
    deviceSecret: { derive: async (input) => hmac(sha256, utf8ToBytes(device), input) },
    fetch: options.fetch ?? fetch,
    nodes: {
      BTC: node('btc'),
      LTC: node('ltc'),
      DGB: node('dgb'),
      DOGE: node('doge'),
      DASH: node('dash'),
      BCH: node('bch'),
      ETH: node('eth'),
      BSC: node('bsc'),
      TRX: node('tron'),
      XRP: node('xrp'),
      BNB: node('bnb'),
      services: `${url}/services`,
    },
  });
}
