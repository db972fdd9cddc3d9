import { openAccountsStore } from '@/wallet/accountsStore';

/** Whether one of the words holds the text, in any letter case. Keyboards add a blank; an empty text is in each. */
export const holdsText = (words: readonly string[], text: string) =>
  words.some((word) => word.toLowerCase().includes(text.trim().toLowerCase()));

/** What a coin or token goes by. Lists carry its ticker; "Bitcoin" finds BTC, too. */
export const wordsOf = ({ id, abbr, name = '' }: { id: string; abbr: string; name?: string }) => [
  abbr,
  name,
  openAccountsStore().getAssetNameById(id),
];
