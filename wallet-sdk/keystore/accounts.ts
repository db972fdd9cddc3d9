/** The accounts in the key store, and their private keys. */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { derivationPath, encodeAddress, normalAddress } from '../addresses/index.ts';
import { ACCOUNT_TYPE, type AccountType, type CoinId } from '../coins.ts';
import type { AddAccountOptions } from '../types.ts';
import { derivePrivateKey } from './derivation.ts';

/** `chain` is the coin's id. The stored key store uses this name, so it has to stay. */
export type KeptAccount = { chain: CoinId; address: string } & (
  | { type: typeof ACCOUNT_TYPE.MNEMONIC; vaultNumber: number; path: string }
  | { type: typeof ACCOUNT_TYPE.PRIVATEKEY; privateKey: string }
  | { type: typeof ACCOUNT_TYPE.READONLY }
);

export function newAccount(seed: string, coin: CoinId, type: AccountType, options: AddAccountOptions): KeptAccount {
  switch (type) {
    case ACCOUNT_TYPE.MNEMONIC: {
      const { vaultNumber = 0 } = options;
      if (!Number.isInteger(vaultNumber)) throw new Error('A vault number is a whole number');
      const path = options.path ?? derivationPath(coin, vaultNumber);
      const address = addressOf(coin, derivePrivateKey(hexToBytes(seed), path));
      return { chain: coin, address, type, vaultNumber, path };
    }
    case ACCOUNT_TYPE.PRIVATEKEY: {
      const key = readPrivateKey(options.privateKey);
      return { chain: coin, address: addressOf(coin, key), type, privateKey: bytesToHex(key) };
    }
    case ACCOUNT_TYPE.READONLY:
      return { chain: coin, address: normalAddress(coin, options.address ?? ''), type };
    default:
      throw new Error('Accounts of this type are not supported');
  }
}

export function findAccount(accounts: KeptAccount[], coin: CoinId, address: string): KeptAccount | undefined {
  const wanted = normalAddress(coin, address);
  return accounts.find((account) => account.chain === coin && account.address === wanted);
}

/** Returns an account's private key. Throws for a watched account, which has none. */
export function privateKeyOf(account: KeptAccount, seed: string): Uint8Array {
  if (account.type === ACCOUNT_TYPE.MNEMONIC) return derivePrivateKey(hexToBytes(seed), account.path);
  if (account.type === ACCOUNT_TYPE.PRIVATEKEY) return hexToBytes(account.privateKey);
  throw new Error('The wallet only watches this account and has no key for it');
}

/** Reads a private key in hexadecimal. The error never contains the typed text, because that may be a secret. */
export function readPrivateKey(typed: unknown): Uint8Array {
  const [, digits] = /^(?:0x)?([\da-f]{64})$/i.exec(String(typed)) ?? [];
  const key = hexToBytes(digits ?? '');
  if (!secp256k1.utils.isValidSecretKey(key)) throw new Error('Not a private key');
  return key;
}

export const addressOf = (coin: CoinId, key: Uint8Array) => encodeAddress(coin, secp256k1.getPublicKey(key, false));
