/**
 * The encrypted key store, which contains the wallet's words and accounts. Only the PIN can open it, and only on this
 * device.
 */
import { gcm } from '@noble/ciphers/aes.js';
import { bytesToUtf8, managedNonce, utf8ToBytes } from '@noble/ciphers/utils.js';
import { base64 } from '@scure/base';
import type { DeviceSecret, SdkStorage, StretchPin } from '../types.ts';
import type { KeptAccount } from './accounts.ts';
import { createSafeFile } from './file.ts';
import { createPinKeys, isOutdated, newStretching, type Stretching } from './pinKeys.ts';

export interface KeyStoreContents {
  words: string;
  /**
   * The seed that is derived from the words, in hexadecimal. The key store contains the seed too, because deriving it
   * again takes a phone a long time.
   */
  seed: string;
  accounts: KeptAccount[];
}

interface Sealed extends Stretching {
  version: 1;
  data: string;
}

/** Thrown if the PIN is wrong, or if there is no key store. */
export class PinRefused extends Error {}

const cipher = managedNonce(gcm);

export function createKeyStore(storage: SdkStorage, deviceSecret: DeviceSecret, stretchPin: StretchPin) {
  const file = createSafeFile(storage);
  const pinKeys = createPinKeys(deviceSecret, stretchPin);

  /**
   * The last operation on the key store that was started. `inTurn` begins the next operation only when this one has
   * ended. If two operations changed the key store at the same time, one change would be lost.
   */
  let last: Promise<unknown> = Promise.resolve();
  function inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    const result = last.then(work);
    // Keeps only the fact that the operation has ended. If its result were kept, the wallet's secret words would stay
    // in memory.
    last = result.then(
      () => {},
      () => {},
    );
    return result;
  }

  async function open(pin: string) {
    const stored = await file.read();
    if (!stored) throw new PinRefused('There is no key store');
    const { data, ...stretching } = JSON.parse(stored) as Sealed;
    const key = await pinKeys.derive(pin, stretching);
    let contents: KeyStoreContents;
    try {
      contents = JSON.parse(bytesToUtf8(cipher(key).decrypt(base64.decode(data))));
    } catch {
      throw new PinRefused('The PIN is wrong');
    }
    // If the PIN was stretched with fewer iterations than today, the key store is encrypted again with a stronger key.
    // If that fails, the old key store can still be used.
    const resealed = isOutdated(stretching) && (await seal(pin, contents).catch(() => undefined));
    if (resealed) return { contents, ...resealed };
    pinKeys.keep(pin, stretching, key);
    return { contents, stretching, key };
  }

  async function write(key: Uint8Array, stretching: Stretching, contents: KeyStoreContents) {
    const data = base64.encode(cipher(key).encrypt(utf8ToBytes(JSON.stringify(contents))));
    await file.write(JSON.stringify({ ...stretching, version: 1, data } satisfies Sealed));
  }

  /** Encrypts the contents under a new key for the PIN, and stores them. */
  async function seal(pin: string, contents: KeyStoreContents) {
    const stretching = newStretching();
    const key = await pinKeys.derive(pin, stretching);
    await write(key, stretching, contents);
    pinKeys.keep(pin, stretching, key);
    return { stretching, key };
  }

  return {
    /** Creates a key store. An existing one is replaced only when the new one is safely written. */
    create: (pin: string, contents: KeyStoreContents) => inTurn(() => seal(pin, contents)),

    exists: () => inTurn(async () => (await file.read()) !== undefined),

    read: (pin: string) => inTurn(async () => (await open(pin)).contents),

    changeAccounts: (pin: string, change: (contents: KeyStoreContents) => KeptAccount[]) =>
      inTurn(async () => {
        const { contents, stretching, key } = await open(pin);
        await write(key, stretching, { ...contents, accounts: change(contents) });
      }),

    erase: (pin: string) =>
      inTurn(async () => {
        await open(pin);
        pinKeys.forget();
        await file.remove();
      }),
  };
}
