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

/** The first one that no wallet uses, as it was typed; for its owner's eyes only. */
export const unknownWord = (typed: string): string | undefined => typed.trim().split(/\s+/)[findUnknown(split(typed))];

/** Takes the words as people type them; fails when they can't be a wallet's. */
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
