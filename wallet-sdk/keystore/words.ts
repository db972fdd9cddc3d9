/** The twelve words of a wallet (BIP-39). */
import {
  entropyToMnemonic,
  generateMnemonic,
  mnemonicToEntropy,
  mnemonicToSeed,
  mnemonicToSeedWebcrypto,
} from '@scure/bip39';
import { wordlist } from '@scure/bip39/wordlists/english.js';

export const newWords = () => generateMnemonic(wordlist);

const split = (typed: string) => typed.normalize('NFKD').toLowerCase().trim().split(/\s+/);
const findUnknown = (words: string[]) => words.findIndex((word) => !wordlist.includes(word));

/**
 * Returns the first typed word that isn't in the word list. Show it to the wallet's owner only, because it may be part
 * of the secret words.
 */
export const unknownWord = (typed: string): string | undefined => typed.trim().split(/\s+/)[findUnknown(split(typed))];

/**
 * Checks the words that a user has typed, and returns them in their standard form. Throws if they can't be the words of
 * a wallet.
 */
export function checkWords(typed: string): string {
  const words = split(typed);
  if (words.length !== 12) throw new Error('A wallet has twelve words');
  const wrong = findUnknown(words);
  if (wrong >= 0) throw new Error(`Word ${wrong + 1} is none of the words that wallets use`);
  try {
    return entropyToMnemonic(mnemonicToEntropy(words.join(' '), wordlist), wordlist);
  } catch {
    throw new Error("These words don't belong together: one of them or their order is wrong");
  }
}

export const wordsToSeed = (words: string, password: string) =>
  (globalThis.crypto.subtle ? mnemonicToSeedWebcrypto : mnemonicToSeed)(words, password);
