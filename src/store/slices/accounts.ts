/** The accounts that can hold the selected asset, each with its balance of that asset. */
import { createAction, createReducer } from '@reduxjs/toolkit';
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { logError } from '@/config/logging';
import { ChainService } from '@/services/chains/ChainService';
import { UnknownDecimals } from '@/services/chains/errors';
import type { ChainBalance } from '@/services/chains/types';
import { validateId } from '@/utils/texts';
import { syncExpired } from '@/utils/time';
import { compareWithHome } from '@/wallet/accounts/heldOnHome';
import type { Account2, Asset } from '@/wallet/accounts/records';
import { openAccountsStore } from '@/wallet/accountsStore';
import { startBalanceRequest } from '../latestRequest';
import type { RootState } from '../rootReducer';
import type { AppThunk } from '../thunk';
import { type SelectedAsset, toSelectedAsset } from './assetControl';
import { syncFreeze } from './freeze';
import { balancesOutdated, resetPortfolioTimer, withoutTimes } from './portfolio';

export interface AccountRow extends Account2 {
  init: true;
  /**
   * Amounts of the selected asset as decimal strings, in coins (such as "1.5" TRX), not in base units. `balance` can be
   * spent. `staking` can't be spent now, for example because it is frozen or pending. `total` is the sum of both.
   *
   * While a payment is being sent, `staking` is negative. Then `total` equals `balance`, which is already lower by the
   * amount of the payment.
   */
  balance: string;
  staking: string;
  total: string;
  /** The bandwidth and energy that a TRON account can use now. */
  bandwidth: string | number;
  energy: string | number;
  /** The value of `total`, in `currency`. */
  price: number;
  currency: string;
  /** True if the balance is unknown because it was never read from the chain. */
  isUnread: boolean;
  /** The ticker of the chain's main coin, shown after the staked amount. */
  stakingLabel: string;
}

/**
 * When each balance was last refreshed, in milliseconds. Used to refresh a balance at most once a minute. The keys are
 * an address and an asset id, joined by a hyphen. Null means that the last refresh failed, so the next one may start at
 * once.
 */
type SyncTimes = Readonly<Record<string, number | null>>;

interface AccountsState {
  init: boolean;
  accounts: readonly AccountRow[];
  /** TRON addresses that the account cards mark as VIP. */
  vipAddresses: readonly string[];
  lastSyncExecution: SyncTimes;
  /**
   * Whether an account holds a token whose decimals are unknown. Such a token isn't stored, because payments with wrong
   * decimals would send a wrong amount, for example a thousand times too much. The keys are the same as in
   * `lastSyncExecution`.
   */
  isHeldWithoutDecimals: Readonly<Record<string, boolean>>;
  loadingBalance: boolean;
  loadingBalanceInProgress: number;
  /**
   * This field and all below it are a second selection of an account and an asset. Only `setFamily` and `changeAccount`
   * in this file change it. The screens use the selection in the slice `assetControl` instead.
   */
  currentAddress: string | null;
  currentMode: number | null;
  family: CoinId;
  selectedAsset: SelectedAsset;
  familyAssets: readonly Asset[];
  lastSelectedAccount: number;
}

const createInitialState = (): AccountsState => ({
  init: false,
  accounts: [],
  vipAddresses: [],
  lastSyncExecution: {},
  isHeldWithoutDecimals: {},
  loadingBalance: false,
  loadingBalanceInProgress: 0,
  currentAddress: null,
  currentMode: null,
  family: openAccountsStore().family ?? COIN.TRX,
  selectedAsset: toSelectedAsset(),
  familyAssets: [],
  lastSelectedAccount: 0,
});

/** @public */
export const Types = {
  INIT: 'account@init',
  LOAD: 'account@load',
  SET_LOADING_BALANCE: 'account@setLoadingBalance',
  SET_ADDRESS: 'account@setAddress',
  SET_FAMILY: 'account@setFamily',
  SELECTED_ASSET: 'account@selectedAsset',
  VIP_ADDRESSES: 'account@vipAddresses',
  UPDATE_LAST_SYNC: 'account@updateLastSyncExecution',
  HELD_WITHOUT_DECIMALS: 'account@heldWithoutDecimals',
} as const;

const accountsLoaded = createAction<readonly AccountRow[]>(Types.LOAD);
const loadingSet = createAction<Pick<AccountsState, 'loadingBalance' | 'loadingBalanceInProgress'>>(
  Types.SET_LOADING_BALANCE,
);
const initialized = createAction<Partial<AccountsState>>(Types.INIT);
const addressSet = createAction<Pick<AccountsState, 'currentAddress' | 'currentMode'>>(Types.SET_ADDRESS);
const familySet = createAction<CoinId>(Types.SET_FAMILY);
const assetSelected = createAction<SelectedAsset>(Types.SELECTED_ASSET);
const setVipAddresses = createAction<readonly string[]>(Types.VIP_ADDRESSES);
const syncTimesUpdated = createAction<SyncTimes>(Types.UPDATE_LAST_SYNC);
const heldWithoutDecimals = createAction<AccountsState['isHeldWithoutDecimals']>(Types.HELD_WITHOUT_DECIMALS);

export default createReducer(createInitialState, (builder) =>
  builder
    .addCase(accountsLoaded, (state, { payload }) => ({ ...state, accounts: payload }))
    .addCase(loadingSet, (state, { payload }) => ({ ...state, ...payload }))
    .addCase(initialized, (state, { payload }) => ({ ...state, ...payload }))
    .addCase(addressSet, (state, { payload }) => ({ ...state, ...payload }))
    .addCase(familySet, (state, { payload }) => ({ ...state, family: payload }))
    .addCase(assetSelected, (state, { payload }) => ({ ...state, selectedAsset: payload }))
    .addCase(setVipAddresses, (state, { payload }) => ({ ...state, vipAddresses: payload }))
    .addCase(syncTimesUpdated, (state, { payload }) => ({ ...state, lastSyncExecution: payload }))
    .addCase(heldWithoutDecimals, (state, { payload }) => ({
      ...state,
      isHeldWithoutDecimals: { ...state.isHeldWithoutDecimals, ...payload },
    }))
    .addCase(balancesOutdated, (state, { payload }) => ({
      ...state,
      lastSyncExecution: withoutTimes(state.lastSyncExecution, payload),
    })),
);

export const loadAccounts =
  (selectedAsset: SelectedAsset): AppThunk =>
  (dispatch) => {
    const id = selectedAsset.get('id');
    const family = selectedAsset.get('family');
    if (id === undefined || family === undefined) return;
    const store = openAccountsStore();
    const coin = store.getAsset(family);
    const rows = store.filterByFamily(family).records.map((account): AccountRow => {
      const { value, staking, total, worth, currency, isUnread } = store
        .getBalancesController(account.address, family)
        .holding(id);
      return {
        ...account,
        init: true,
        balance: value,
        staking,
        total,
        price: worth,
        currency,
        isUnread,
        ...store.getBlocked(account.address),
        stakingLabel: coin?.abbr || coin?.name || '',
      };
    });
    dispatch(accountsLoaded(rows));
  };

/** Changes the row of the account with this address and family. */
export const updateAccountItem =
  (changes: Partial<AccountRow> & Pick<AccountRow, 'address' | 'family'>): AppThunk =>
  (dispatch, getState) => {
    const { accounts } = getState().accounts;
    const isChanged = ({ address, family }: AccountRow) => address === changes.address && family === changes.family;
    if (accounts.some(isChanged)) {
      dispatch(accountsLoaded(accounts.map((row) => (isChanged(row) ? { ...row, ...changes } : row))));
    }
  };

/**
 * Sets the time at which a balance was last refreshed. `key` is a key of `SyncTimes`. Without a key, deletes the times
 * of all balances, so that each of them is refreshed at its next request.
 */
export const updateLastSyncExecution =
  (key?: string, time: number | null = null): AppThunk =>
  (dispatch, getState) =>
    void dispatch(syncTimesUpdated(key ? { ...getState().accounts.lastSyncExecution, [key]: time } : {}));

const syncKey = (address: string, assetId: string) => `${address}-${assetId}`;

export const isUnread = (address: string, assetId: string) => openAccountsStore().isUnread(address, assetId);

/**
 * Whether an account's balance can be shown:
 *
 * - "known": the balance was read, or it is 0 because the account doesn't hold the token.
 * - "unread": the balance was never read.
 * - "uncountable": the account holds the token, but the amount can't be shown because the token's decimals are unknown.
 */
export function balanceStatus({ accounts }: RootState, address: string, assetId: string) {
  if (!isUnread(address, assetId)) return 'known';
  const isHeld = accounts.isHeldWithoutDecimals[syncKey(address, assetId)];
  if (isHeld === undefined) return 'unread';
  return isHeld ? 'uncountable' : 'known';
}

export const hasReadingFailed = ({ accounts }: RootState, address: string, assetId: string) =>
  accounts.lastSyncExecution[syncKey(address, assetId)] === null;

/**
 * Counts the running refreshes. Called with true when a refresh begins, and with false when it ends. `loadingBalance`
 * becomes false when the last refresh has ended.
 */
const setLoadingBalance =
  (on: boolean): AppThunk =>
  (dispatch, getState) => {
    const running = Math.max(getState().accounts.loadingBalanceInProgress + (on ? 1 : -1), 0);
    dispatch(loadingSet({ loadingBalance: running > 0, loadingBalanceInProgress: running }));
  };

/**
 * Stores a balance that was read from the chain. A token that the exchange offers may be missing in the database. Then
 * the token is stored, too.
 */
async function storeBalance(state: RootState, family: CoinId, address: string, assetId: string, answer: ChainBalance) {
  const store = openAccountsStore();
  if (store.getAsset(assetId)) return store.saveAssetBalance(address, assetId, answer);
  const swapToken = state.swap.swapTokens.find(({ id }) => validateId(id, assetId));
  if (!swapToken) throw new Error(`There is no asset ${assetId}`);
  const holding = { ...swapToken, ...answer, id: swapToken.id };
  return store.getBalancesController(address, family).save(holding, null, false, true);
}

/**
 * Reads the balances of an asset for several accounts of a chain, and stores them. If a balance can't be read, the
 * stored one stays. Resolves with whether all could be read.
 */
export const readBalances =
  (addresses: readonly string[], family: CoinId, assetId: string): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const setSyncTimes = (noted: readonly string[], time: number | null) => {
      const times = noted.map((address) => [syncKey(address, assetId), time]);
      dispatch(syncTimesUpdated({ ...getState().accounts.lastSyncExecution, ...Object.fromEntries(times) }));
    };
    setSyncTimes(addresses, Date.now());
    dispatch(setLoadingBalance(true));
    try {
      const service = new ChainService(family);
      const readings = await Promise.all(
        addresses.map(async (address) => {
          const { isLatest, accept } = startBalanceRequest(family, address, assetId);
          const fail = (error: unknown) => {
            if (error instanceof UnknownDecimals) {
              if (isLatest()) dispatch(heldWithoutDecimals({ [syncKey(address, assetId)]: error.isHeld }));
              return true;
            }
            logError('cv_sync_balance_error', error);
            if (isLatest()) setSyncTimes([address], null);
            return false;
          };
          const answer = await service.balance(address, assetId).catch(fail);
          return { address, answer, accept, fail };
        }),
      );
      const store = openAccountsStore();
      const holdings = () => addresses.map((address) => store.getBalancesController(address, family).holding(assetId));
      const before = holdings();
      // All balances are stored in one write block, because every write block makes all screens update their rows.
      const areStored = store.db.write(() => {
        const stored = readings.map(({ address, answer, accept, fail }) => {
          if (typeof answer === 'boolean') return answer;
          if (!accept()) return true;
          return storeBalance(getState(), family, address, assetId, answer).then(() => true, fail);
        });
        compareWithHome(store, assetId);
        return Promise.all(stored);
      });
      // If a balance has changed, the amounts on the home screen are outdated. Resetting the timer makes the home
      // screen fetch them again.
      const after = holdings();
      if (before.some(({ isUnread, total }, index) => !isUnread && total !== after[index]?.total)) {
        dispatch(resetPortfolioTimer());
      }
      return (await areStored).every(Boolean);
    } catch (error) {
      logError('cv_sync_balance_error', error);
      setSyncTimes(addresses, null);
      return false;
    } finally {
      dispatch(setLoadingBalance(false));
    }
  };

/** @public */
export const syncBalanceHandler =
  (address: string, family: CoinId, assetId: string): AppThunk<Promise<boolean>> =>
  async (dispatch) => {
    if (family === COIN.TRX) void dispatch(syncFreeze(address, family));
    return dispatch(readBalances([address], family, assetId));
  };

/**
 * Refreshes an account's balance of an asset, at most once a minute. Resolves with false if the balance couldn't be
 * read.
 */
export const syncBalance =
  (address: string, family: CoinId, assetId: string, { forceUpdate = false } = {}): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const key = syncKey(address, assetId);
    if (!forceUpdate && !syncExpired(getState().accounts.lastSyncExecution[key])) return true;
    return dispatch(syncBalanceHandler(address, family, assetId));
  };

// --- The selection of this slice, separate from the one in `assetControl` ---

const selectAccount =
  (address: string, family: CoinId): AppThunk =>
  (dispatch) => {
    const store = openAccountsStore();
    const account = store.getAccount(address, family);
    if (!account) throw new Error(`There is no account ${address} of the family ${family}`);
    store.currentAddress = address;
    dispatch(addressSet({ currentAddress: address, currentMode: account.type }));
  };

/** @public */
export const setFamily =
  (assetId: string, address?: string): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const store = openAccountsStore();
    const asset = store.getAsset(assetId);
    if (!asset) throw new Error(`There is no asset ${assetId}`);
    const { family } = asset;
    const { canFreeze, canStake, canVotes } = store.getAsset(family) ?? asset;
    store.family = family;
    dispatch(familySet(family));
    dispatch(assetSelected(toSelectedAsset({ ...asset, canFreeze, canStake, canVotes })));
    if (address) dispatch(selectAccount(address, family));
  };

/** @public */
export const changeAccount =
  (address: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    try {
      dispatch(selectAccount(address, getState().accounts.family));
    } catch (error) {
      logError('change_account_error', error);
      throw error;
    }
  };
