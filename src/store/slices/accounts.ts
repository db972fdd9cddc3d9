/** The accounts that can hold the selected asset, with their balances of it. */
import { createAction, createReducer } from '@reduxjs/toolkit';
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { logError } from '@/config/logging';
import { ChainService } from '@/services/chains/ChainService';
import { parseBandWidthByFamily, parseEnergyByFamily } from '@/utils/assets';
import { syncExpired } from '@/utils/time';
import type { Account2 } from '@/wallet/accounts/records';
import { openAccountsStore } from '@/wallet/accountsStore';
import { noteRequest } from '../latestRequest';
import type { RootState } from '../rootReducer';
import type { AppThunk } from '../thunk';
import type { SelectedAsset } from './assetControl';
import { syncFreeze } from './freeze';

export interface AccountRow extends Account2 {
  init: true;
  /** Decimal texts in display units: what can be spent, what is held aside, both. */
  balance: string;
  staking: string;
  total: string;
  /** TRON resources available now. */
  bandwidth: string | number;
  energy: string | number;
  /** The total's value in the display currency. */
  price: number;
  /** The chain's own coin, in which the staked part is counted. */
  stakingLabel: string;
}

/** Address and asset id, joined by a hyphen, to the last refresh in milliseconds; null lets the next one through. */
type SyncTimes = Readonly<Record<string, number | null>>;

interface AccountsState {
  accounts: readonly AccountRow[];
  /** TRON addresses that the account cards mark as VIP. */
  vipAddresses: readonly string[];
  lastSyncExecution: SyncTimes;
  loadingBalance: boolean;
  loadingBalanceInProgress: number;
}

const initialState: AccountsState = {
  accounts: [],
  vipAddresses: [],
  lastSyncExecution: {},
  loadingBalance: false,
  loadingBalanceInProgress: 0,
};

/** @public */
export const Types = {
  LOAD: 'account@load',
  SET_LOADING_BALANCE: 'account@setLoadingBalance',
  VIP_ADDRESSES: 'account@vipAddresses',
  UPDATE_LAST_SYNC: 'account@updateLastSyncExecution',
} as const;

const accountsLoaded = createAction<readonly AccountRow[]>(Types.LOAD);
const loadingSet = createAction<Pick<AccountsState, 'loadingBalance' | 'loadingBalanceInProgress'>>(
  Types.SET_LOADING_BALANCE,
);
const setVipAddresses = createAction<readonly string[]>(Types.VIP_ADDRESSES);
const syncTimesUpdated = createAction<SyncTimes>(Types.UPDATE_LAST_SYNC);

export default createReducer(initialState, (builder) =>
  builder
    .addCase(accountsLoaded, (state, { payload }) => ({ ...state, accounts: payload }))
    .addCase(loadingSet, (state, { payload }) => ({ ...state, ...payload }))
    .addCase(setVipAddresses, (state, { payload }) => ({ ...state, vipAddresses: payload }))
    .addCase(syncTimesUpdated, (state, { payload }) => ({ ...state, lastSyncExecution: payload })),
);

const worth = (price: number | null | undefined, total: string) =>
  price && price > 0 ? new BigNumber(total).times(price).toNumber() : 0;

const balanceFields = (address: string, family: CoinId, assetId: string, price?: number | null) => {
  const { value, staking, total } = openAccountsStore().getBalancesController(address, family).withStaking(assetId);
  return { balance: value, staking, total, price: worth(price, total) };
};

export const loadAccounts =
  (selectedAsset: SelectedAsset): AppThunk =>
  (dispatch) => {
    const [id, family] = [selectedAsset.get('id'), selectedAsset.get('family')];
    if (id === undefined || family === undefined) return;
    const store = openAccountsStore();
    const coin = store.getAsset(family);
    const rows = store.filterByFamily(family).records.map(
      (account): AccountRow => ({
        ...account,
        init: true,
        ...balanceFields(account.address, family, id, store.getAsset(id)?.price),
        ...store.getBlocked(account.address),
        stakingLabel: coin?.abbr || coin?.name || '',
      }),
    );
    dispatch(accountsLoaded(rows));
  };

/** Changes the row of an account, found by its address and family. */
export const updateAccountItem =
  (changes: Partial<AccountRow> & Pick<AccountRow, 'address' | 'family'>): AppThunk =>
  (dispatch, getState) => {
    const { accounts } = getState().accounts;
    const isChanged = ({ address, family }: AccountRow) => address === changes.address && family === changes.family;
    if (accounts.some(isChanged)) {
      dispatch(accountsLoaded(accounts.map((row) => (isChanged(row) ? { ...row, ...changes } : row))));
    }
  };

/** Without a key every balance is refreshed at its next request. */
export const updateLastSyncExecution =
  (key?: string, time: number | null = null): AppThunk =>
  (dispatch, getState) =>
    void dispatch(syncTimesUpdated(key ? { ...getState().accounts.lastSyncExecution, [key]: time } : {}));

const syncKey = (address: string, assetId: string) => `${address}-${assetId}`;

/** For a balance that was read, and stored, with others. */
export const noteRead = (address: string, assetId: string) =>
  updateLastSyncExecution(syncKey(address, assetId), Date.now());

/** Nobody shall take an account that was never looked up for an empty one. */
export const isUnread = ({ accounts }: RootState, address: string, assetId: string, balance: string) =>
  Number(balance) === 0 && !accounts.lastSyncExecution[syncKey(address, assetId)];

export const hasReadingFailed = ({ accounts }: RootState, address: string, assetId: string) =>
  accounts.lastSyncExecution[syncKey(address, assetId)] === null;

/** Several refreshes may run at once; the last one to end puts the flag down. */
const setLoadingBalance =
  (on: boolean): AppThunk =>
  (dispatch, getState) => {
    const running = Math.max(getState().accounts.loadingBalanceInProgress + (on ? 1 : -1), 0);
    dispatch(loadingSet({ loadingBalance: running > 0, loadingBalanceInProgress: running }));
  };

/** @public */
export const syncBalanceHandler =
  (address: string, family: CoinId, assetId: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const isLatest = noteRequest(family, address, assetId);
    dispatch(setLoadingBalance(true));
    try {
      if (family === COIN.TRX) dispatch(syncFreeze(address, family));
      const answer = await new ChainService(family).balance(address, assetId);
      if (!isLatest()) return;
      const store = openAccountsStore();
      const asset = store.getAsset(assetId);
      if (asset) {
        await store.saveAssetBalance(address, assetId, answer);
      } else {
        const swapToken = getState().swap.swapTokens.find(({ id }) => id === assetId);
        if (!swapToken) throw new Error(`There is no asset ${assetId}`);
        const holding = { ...swapToken, ...answer, id: swapToken.id };
        await store.getBalancesController(address, family).save(holding, null, false, true);
      }
      if (getState().assetControl.selectedAsset.get('id') === assetId) {
        dispatch(
          updateAccountItem({
            address,
            family,
            ...balanceFields(address, family, assetId, asset?.price),
            bandwidth: parseBandWidthByFamily(answer, family),
            energy: parseEnergyByFamily(answer, family),
          }),
        );
      }
    } catch (error) {
      dispatch(updateLastSyncExecution(syncKey(address, assetId), null));
      logError('cv_sync_balance_error', error);
    } finally {
      dispatch(setLoadingBalance(false));
    }
  };

/** Refreshes an account's balance of an asset, at most once a minute. Answers whether it could be read. */
export const syncBalance =
  (address: string, family: CoinId, assetId: string, { forceUpdate = false } = {}): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const key = syncKey(address, assetId);
    if (!forceUpdate && !syncExpired(getState().accounts.lastSyncExecution[key])) return true;
    dispatch(updateLastSyncExecution(key, Date.now()));
    await dispatch(syncBalanceHandler(address, family, assetId));
    return Boolean(getState().accounts.lastSyncExecution[key]);
  };
