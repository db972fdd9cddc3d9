import { openAccountsStore } from '@/wallet/accountsStore';

/**
 * Returns whether one of the words contains the text. Ignores upper and lower case. Also ignores spaces around the
 * text, because phone keyboards add a space after a suggested word. An empty text matches everything.
 */
export const matchesSearch = (words: readonly string[], text: string) =>
  words.some((word) => word.toLowerCase().includes(text.trim().toLowerCase()));

/**
 * Returns the texts by which the user can find a coin or token. Lists often contain only the ticker; the stored name
 * lets "Bitcoin" find BTC, too.
 */
export const searchTermsOf = ({ id, abbr, name = '' }: { id: string; abbr: string; name?: string }) => [
  abbr,
  name,
  openAccountsStore().getAssetNameById(id),
];
