/** The tokens that the maker publishes: who receives one finds it at home. Others stay out, as strangers send junk. */
import { logError } from '@/config/logging';
import { ApiClient } from '@/services/api/ApiClient';
import { parseAssetFromServiceToSave } from '@/store/assetRows';
import { inStartTime } from '@/utils/time';
import { openAccountsStore } from '@/wallet/accountsStore';

type PublishedToken = ReturnType<typeof parseAssetFromServiceToSave>[number];

/** Asked for until it comes, and then no more for as long as the app runs. */
let published: Promise<readonly PublishedToken[]> | undefined;

export function readPublishedTokens() {
  published ??= ApiClient.fetchSearchTokens('').then(
    (listings) => parseAssetFromServiceToSave(listings.filter(({ fixed }) => fixed)),
    (error) => {
      logError('pelora_error_save_tokens_with_balance', error);
      published = undefined;
      return [];
    },
  );
  return published;
}

/** Those that home never showed: they have no snapshot. What its owner has switched off has some, and stays off. */
export async function tokensNewToHome() {
  const tokens = (await inStartTime(readPublishedTokens())) ?? [];
  const store = openAccountsStore();
  return tokens.filter(({ id }) => store.getAsset(id)?.hidePortfolio !== false && !store.latestSnapshot(id));
}

/** The swap may have stored a token that it has only looked at. */
export async function showAtHome(tokens: readonly PublishedToken[]) {
  const store = openAccountsStore();
  const show = (token: PublishedToken) => {
    const { id, family } = token;
    if (store.getAsset(id)) return store.updatedAssetData(id, { hide: false, hidePortfolio: false });
    const address = store.mainAddress(family) ?? '';
    return store.getBalancesController(address, family).save({ ...token, balance: '0' }, false);
  };
  await Promise.all(tokens.map(show));
}
