/**
 * After a wallet is restored: adds the published tokens of which its accounts hold something. Until that was done once it
 * stays outstanding, and no screen shows those tokens.
 */
import { createAction, createReducer } from '@reduxjs/toolkit';
import { COIN } from '@wallet-sdk/coins';
import { logError } from '@/config/logging';
import { ApiClient } from '@/services/api/ApiClient';
import { parseAssetFromServiceToSave } from '@/store/assetRows';
import { validateId } from '@/utils/texts';
import { openAccountsStore } from '@/wallet/accountsStore';
import { statusStore } from '@/wallet/status/statusStore';
import type { AppThunk } from '../thunk';
import { fetchPortfolio } from './portfolio';

interface RestoreState {
  fetchingRestoreData: boolean;
}

/** @public */
export const Types = {
  START_FETCH_RESTORE: 'global@initFetchRestore',
  STOP_FETCH_RESTORE: 'global@finishFetchRestore',
} as const;

const started = createAction(Types.START_FETCH_RESTORE);
const finished = createAction(Types.STOP_FETCH_RESTORE);

export default createReducer({ fetchingRestoreData: false } as RestoreState, (builder) =>
  builder
    .addCase(started, () => ({ fetchingRestoreData: true }))
    .addCase(finished, () => ({ fetchingRestoreData: false })),
);

async function heldTokens() {
  const listings = await ApiClient.fetchSearchTokens('');
  const tokens = parseAssetFromServiceToSave(listings.filter(({ fixed }) => fixed));
  const held = (await ApiClient.fetchPortfolio(tokens)).filter(({ amount }) => Number(amount) > 0);
  return tokens.filter((token) => held.some(({ id }) => validateId(id, token.id)));
}

export const savePublishedTokensWithBalance = (): AppThunk<Promise<void>> => async (dispatch) => {
  dispatch(started());
  const countAccounts = () => openAccountsStore().findAll().length;
  const asked = countAccounts();
  let tokens: Awaited<ReturnType<typeof heldTokens>>;
  try {
    tokens = await heldTokens();
  } catch (error) {
    logError('pelora_error_save_tokens_with_balance', error);
    dispatch(finished());
    await dispatch(fetchPortfolio({ forceUpdate: true }));
    return;
  }
  try {
    const store = openAccountsStore();
    const accounts = store.all().records.filter(({ family }) => family !== COIN.BTC);
    const addTokens = ({ address, family }: (typeof accounts)[number]) => {
      const controller = store.getBalancesController(address, family);
      // What is known of a balance stays.
      const missing = tokens.filter((token) => token.family === family && !controller._get(token.id));
      return missing.map((token) => controller.save({ ...token, balance: '0' }, false));
    };
    await Promise.all(store.db.write(() => accounts.flatMap(addTokens)));
    // Nobody has asked for an account that came meanwhile.
    statusStore.change({ areTokensOutstanding: countAccounts() !== asked });
  } catch (error) {
    logError('pelora_error_resolve_promise', error);
    dispatch(finished());
    return;
  }
  dispatch(finished());
  await dispatch(fetchPortfolio({ forceUpdate: true }));
};

/** To be called at every start, and when the user asks for what is new. */
export const findOutstandingTokens = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  if (!statusStore.current.areTokensOutstanding || getState().restore.fetchingRestoreData) return;
  await dispatch(savePublishedTokensWithBalance());
};
