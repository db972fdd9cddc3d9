/**
 * The list of tokens that Pelora, the company behind the app, publishes. If an account receives one of them, the home
 * screen shows the token automatically. Other tokens aren't added, because strangers send worthless ones for
 * advertising or fraud.
 */
import { logError } from '@/config/logging';
import { ApiClient } from '@/services/api/ApiClient';
import { parseAssetFromServiceToSave } from '@/store/assetRows';
import { START_TIME_LIMIT, sleep } from '@/utils/time';
import { openAccountsStore } from '@/wallet/accountsStore';

type PublishedToken = ReturnType<typeof parseAssetFromServiceToSave>[number];

interface ListRequest {
  tokens: Promise<readonly PublishedToken[]>;
  /** Resolves with an empty list after the time limit, so that callers don't wait any longer. */
  timeout: Promise<readonly PublishedToken[]>;
}

/**
 * The request for the list of published tokens. All callers share it until the app closes. If it fails, the next call
 * of `readPublishedTokens` sends a new one.
 */
let request: ListRequest | undefined;

function requestList(): ListRequest {
  const tokens = ApiClient.fetchSearchTokens('')
    .then((listings) => parseAssetFromServiceToSave(listings.filter(({ fixed }) => fixed)))
    .catch((error) => {
      logError('pelora_error_save_tokens_with_balance', error);
      request = undefined;
      return [];
    });
  return { tokens, timeout: sleep(START_TIME_LIMIT).then(() => []) };
}

/**
 * Returns the published tokens, or an empty list if the back end doesn't answer within five seconds. The five seconds
 * start with the first call, so that several calls in a row don't take five seconds each.
 */
export function readPublishedTokens() {
  request ??= requestList();
  return Promise.race([request.tokens, request.timeout]);
}

/**
 * Returns the published tokens that the home screen has never shown. A token is left out in two cases:
 *
 * - The home screen has shown the token before, so a snapshot with its total amount is stored. If the user has hidden
 *   the token, it stays hidden.
 * - A token with the same address is stored for another chain. ETH and BSC can each have a token at the same address,
 *   but the wallet stores only one asset for an address.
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

/**
 * Adds tokens to the home screen. If a token is in the database already, only makes it visible. The swap screen, for
 * example, stores tokens when it reads their balances.
 */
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
