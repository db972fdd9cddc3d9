/** The tokens that the maker publishes: who receives one finds it at home. Others stay out, as strangers send junk. */
import { logError } from '@/config/logging';
import { ApiClient } from '@/services/api/ApiClient';
import { parseAssetFromServiceToSave } from '@/store/assetRows';
import { START_TIME_LIMIT, sleep } from '@/utils/time';
import { openAccountsStore } from '@/wallet/accountsStore';

type PublishedToken = ReturnType<typeof parseAssetFromServiceToSave>[number];

interface ListRequest {
  tokens: Promise<readonly PublishedToken[]>;
  /** Resolves with an empty list once nobody should wait for the answer any more. */
  timeout: Promise<readonly PublishedToken[]>;
}

/** Repeated after a failure. A list that was received serves for as long as the app runs. */
let request: ListRequest | undefined;

function requestList(): ListRequest {
  const tokens = ApiClient.fetchSearchTokens('').then(
    (listings) => parseAssetFromServiceToSave(listings.filter(({ fixed }) => fixed)),
    (error) => {
      logError('pelora_error_save_tokens_with_balance', error);
      request = undefined;
      return [];
    },
  );
  return { tokens, timeout: sleep(START_TIME_LIMIT).then(() => []) };
}

/**
 * Returns an empty list while the back end hasn't answered for five seconds. The time counts from the request, so that
 * callers that follow one another don't wait five seconds each.
 */
export function readPublishedTokens() {
  request ??= requestList();
  return Promise.race([request.tokens, request.timeout]);
}

/**
 * Returns the tokens that home never showed: they have no snapshot. A token that the user has switched off has snapshots,
 * and stays off. So does one whose address is taken: ETH and BSC may have a token each at the same address, and the wallet
 * stores one asset for an address.
 */
export async function tokensNewToHome() {
  const tokens = await readPublishedTokens();
  const store = openAccountsStore();
  return tokens.filter(({ id, family }) => {
    const asset = store.getAsset(id);
    const isAvailable = !asset || (asset.family === family && asset.hidePortfolio !== false);
    return isAvailable && !store.latestSnapshot(id);
  });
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
