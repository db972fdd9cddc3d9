/**
 * The screen for choosing an account: a list of assets, and the accounts of one chain with their balances of the chosen
 * asset.
 */
import { createAction, createReducer } from '@reduxjs/toolkit';
import type { CoinId } from '@wallet-sdk/coins';
import { WALLET_TOKENS } from '@/config/tokens';
import type { PortfolioRow } from '@/store/assetRows';
import { formatAmount, UNKNOWN_AMOUNT } from '@/utils/amounts';
import { getTokenNameFromJSON } from '@/utils/assets';
import { validateId } from '@/utils/texts';
import { syncExpired } from '@/utils/time';
import type { Account2, Asset } from '@/wallet/accounts/records';
import { openAccountsStore } from '@/wallet/accountsStore';
import type { RootState } from '../rootReducer';
import type { AppThunk } from '../thunk';
import { balanceStatus, readBalances } from './accounts';
import { balancesOutdated, withoutTimes } from './portfolio';

interface ChooserRow extends Pick<Account2, 'name' | 'alias' | 'type' | 'address'> {
  /** The formatted balance. */
  value: string;
  assetName: string | null;
  assetId: string;
}

/**
 * An entry in a list of assets to choose from, such as the list above the accounts in the account picker. `ALL_COINS`
 * isn't an asset: its tile opens a screen with the whole list. So it has no chain and no icon.
 */
export interface CoinEntry extends Pick<Asset, 'id' | 'abbr'> {
  name?: string;
  family: CoinId | '';
  icon?: PortfolioRow['icon'] | string | null;
  familyIcon?: PortfolioRow['familyIcon'] | '';
}

interface SelectAccountsState {
  loading: boolean;
  /** True if the user started the refresh by pulling the list down. */
  loadingPull: boolean;
  selectAccounts: readonly ChooserRow[];
  selectAccountsAddress: string | null;
  selectAccountsFamily: CoinId | null;
  /**
   * When the balances of each asset were last refreshed, in milliseconds. Used to refresh them at most once a minute.
   * The keys are the family (the id of the asset's chain) and the asset id, joined by a hyphen.
   */
  lastSyncExecution: Readonly<Record<string, number>>;
  selectedAssetId: string | null;
  coins: readonly CoinEntry[];
}

const createInitialState = (): SelectAccountsState => ({
  loading: false,
  loadingPull: false,
  selectAccounts: [],
  selectAccountsAddress: null,
  selectAccountsFamily: openAccountsStore().family,
  lastSyncExecution: {},
  selectedAssetId: '',
  coins: [],
});

/** @public */
export const Types = {
  LOAD: 'selectAccounts@load',
  SET_ADDRESS: 'selectAccounts@setAddress',
  CLEAR: 'selectAccounts@clear',
  UPDATE_LAST_SYNC: 'selectAccounts@updateLastSyncExecution',
  SET_LOADING: 'selectAccounts@setLoading',
  SET_COINS: 'selectAccounts@setCoins',
} as const;

const rowsLoaded = createAction<Partial<SelectAccountsState>>(Types.LOAD);
const setSelectAccountsAddress = createAction<string>(Types.SET_ADDRESS);
export const clearSelectedAccountStore = createAction(Types.CLEAR);
const syncTimesUpdated = createAction<SelectAccountsState['lastSyncExecution']>(Types.UPDATE_LAST_SYNC);
const loadingSet = createAction<Pick<SelectAccountsState, 'loading' | 'loadingPull'>>(Types.SET_LOADING);
const coinsSet = createAction<readonly CoinEntry[]>(Types.SET_COINS);

export default createReducer(createInitialState, (builder) =>
  builder
    .addCase(rowsLoaded, (state, { payload }) => ({ ...state, ...payload }))
    .addCase(setSelectAccountsAddress, (state, { payload }) => ({ ...state, selectAccountsAddress: payload }))
    .addCase(clearSelectedAccountStore, (state) => ({
      ...state,
      selectAccounts: [],
      selectAccountsAddress: null,
      selectAccountsFamily: null,
      selectedAssetId: null,
    }))
    .addCase(syncTimesUpdated, (state, { payload }) => ({ ...state, lastSyncExecution: payload }))
    .addCase(balancesOutdated, (state, { payload }) => ({
      ...state,
      lastSyncExecution: withoutTimes(state.lastSyncExecution, payload),
    }))
    .addCase(loadingSet, (state, { payload }) => ({ ...state, ...payload }))
    .addCase(coinsSet, (state, { payload }) => ({ ...state, coins: payload })),
);

const DEFAULT_PRECISION = 6;
export const ALL_COINS: CoinEntry = { id: '0', familyIcon: '', family: '', abbr: 'ALL' };
export const isCoin = (entry: CoinEntry): entry is CoinEntry & { family: CoinId } => entry.id !== ALL_COINS.id;
const isWalletToken = ({ id }: { id: string }) => WALLET_TOKENS.some((token) => validateId(token.id, id));

/**
 * Sets the assets that the account picker offers: `ALL_COINS`, then the selected asset, then the assets that every
 * wallet has, sorted by ticker, and then all others.
 */
export const setSelectAccountCoins = (): AppThunk => (dispatch, getState) => {
  const { assetControl, portfolio } = getState();
  const selectedId = assetControl.selectedAsset.get('id') ?? '';
  const others = portfolio.list.filter(({ id }) => id !== selectedId);
  const selected = portfolio.list.filter(({ id }) => id === selectedId);
  const stored = () => openAccountsStore().allAssets().filtered('id == $0', selectedId).records;
  dispatch(
    coinsSet([
      ALL_COINS,
      ...(selected.length > 0 ? selected : stored()),
      ...others.filter(isWalletToken).sort((one, other) => (one.abbr < other.abbr ? -1 : 1)),
      ...others.filter((row) => !isWalletToken(row)),
    ]),
  );
};

/**
 * Returns an asset from the database. If the asset isn't there, looks for it in the list of assets that can be swapped.
 */
const findAsset = (state: RootState, assetId: string) =>
  openAccountsStore().getAsset(assetId) ?? state.swap.swapTokens.find(({ id }) => validateId(id, assetId));

export const loadToSelectAccount =
  (family: CoinId, assetId = String(family)): AppThunk =>
  (dispatch, getState) => {
    const store = openAccountsStore();
    const asset = findAsset(getState(), assetId);
    const accounts = store.filterByFamily(family).records;
    if (!store.currentAddress && accounts[0]) store.currentAddress = accounts[0].address;
    const rows = accounts.map(({ name, alias, type, address }): ChooserRow => {
      const { value } = store.getBalancesController(address, family).holding(assetId);
      const isKnown = balanceStatus(getState(), address, assetId) === 'known';
      return {
        name,
        alias,
        type,
        address,
        value: isKnown ? formatAmount(value, asset?.precision ?? DEFAULT_PRECISION, false) : UNKNOWN_AMOUNT,
        assetName: asset?.abbr || getTokenNameFromJSON(assetId),
        assetId,
      };
    });
    dispatch(
      rowsLoaded({
        selectAccounts: rows,
        selectAccountsAddress: store.currentAddress,
        selectAccountsFamily: family,
      }),
    );
  };

/** Refreshes an asset's balance in all accounts of a chain, at most once a minute for each asset. */
export const syncAllAccounstBalance =
  (family: CoinId, assetId = String(family), pull = true): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const key = `${family}-${assetId}`;
    const setSyncTime = (time: number) =>
      dispatch(syncTimesUpdated({ ...getState().selectAccounts.lastSyncExecution, [key]: time }));
    if (!syncExpired(getState().selectAccounts.lastSyncExecution[key])) return;
    setSyncTime(Date.now());
    dispatch(loadingSet({ loading: true, loadingPull: pull }));
    const addresses = openAccountsStore()
      .filterByFamily(family)
      .records.map(({ address }) => address);
    if (!(await dispatch(readBalances(addresses, family, assetId)))) setSyncTime(0);
    dispatch(loadingSet({ loading: false, loadingPull: false }));
  };
