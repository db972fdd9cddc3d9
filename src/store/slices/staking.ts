/** Staking: the tokens that can be staked, what each account has staked, and which operations are possible now. */
import { createAction, createReducer, isAnyOf } from '@reduxjs/toolkit';
import { ACCOUNT_TYPE, COIN } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import dayjs from 'dayjs';
import { logError } from '@/config/logging';
import { STAKING_SUM } from '@/config/storageKeys';
import { WALLET_TOKENS, ZEL_ADDRESS } from '@/config/tokens';
import { Translator } from '@/i18n/translator';
import { ChainService } from '@/services/chains/ChainService';
import type { StakingInfo } from '@/services/chains/types';
import { CmsClient } from '@/services/cms/CmsClient';
import type { Banner, StakingTokenConfig } from '@/services/cms/records';
import { canPayStakingFees, type PayableOperations } from '@/services/staking/rules';
import { ZELClaimDelay, ZELContractStatus, ZELCurrentAPR } from '@/services/staking/zel';
import { type Amount, formatNumber, stakingEarning } from '@/utils/amounts';
import type { AssetFields } from '@/wallet/accounts/assetRecords';
import type { Account2 } from '@/wallet/accounts/records';
import { openAccountsStore } from '@/wallet/accountsStore';
import { keyValueStorage } from '@/wallet/keyValueStorage';
import type { RootState } from '../rootReducer';
import type { AppThunk } from '../thunk';
import { syncBalance } from './accounts';

export interface StakingToken extends StakingTokenConfig, Pick<AssetFields, 'family' | 'precision'> {
  abbr: string;
  icon: string;
  /** How long a user has to wait between two claims, in seconds. */
  claimDelay: number;
  /**
   * Formatted amounts of this token: `totalNetworkStaking` is what all users together have staked, and `totalStaking`
   * is what this wallet's accounts have staked. "-" while an amount is unknown.
   */
  totalNetworkStaking: string;
  totalStaking: string;
  /** The addresses of this wallet that can sign transactions. Watched accounts are left out. */
  accounts?: readonly string[];
}

/** An account and its stake of one token. Optional fields are missing until the stake was loaded. */
export interface StakingAccount
  extends Partial<Omit<StakingInfo, 'address'>>,
    Pick<Account2, 'address' | 'type' | 'name' | 'family'> {
  /** Time of the last successful load in milliseconds. 0 if the last load failed, or if there was none. */
  lastSyncTimestamp: number;
  error: boolean;
  /** The amount of the token that the account can spend. */
  balance: string;
  /** True if the balance is unknown because it was never read from the chain. */
  isUnread: boolean;
  /** The times from which a claim, an unfreeze and a withdrawal are possible, such as "24/12/2026 18:30:00". */
  claimAvailableTimestamp?: string;
  unfreezeAvailableTimestamp?: string;
  withdrawAvailableTimestamp?: string;
  canPayFees: Partial<PayableOperations>;
}

interface StakingState {
  isLoadingTokens: boolean;
  isLoadingTokensRefresh: boolean;
  isLoadingBanners: boolean;
  isLoadingBannersRefresh: boolean;
  /** The number of accounts whose stakes are being loaded. */
  isLoadingInfo: number;
  isLoadingInfoRefresh: boolean;
  isLoadingZelPrice: boolean;
  stakingTokenList: readonly StakingToken[];
  bannerList: readonly Banner[];
  /** The token that the staking screens show. */
  token: StakingToken;
  /** The accounts with their stakes, by token id. */
  accounts: Partial<Record<string, readonly StakingAccount[]>>;
  currentAddress: Partial<Record<string, string>>;
  /** Index of the selected account in the list of the selected token's accounts. */
  lastSelectedAccount: number;
  /** The amount of ZEL that one TRX buys, or 0 while it is unknown. */
  zelPrice: number;
  showCorvaneVotesModal: boolean;
}

const UNKNOWN = '-';

const initialState: StakingState = {
  isLoadingTokens: true,
  isLoadingTokensRefresh: false,
  isLoadingBanners: true,
  isLoadingBannersRefresh: false,
  isLoadingInfo: 0,
  isLoadingInfoRefresh: false,
  isLoadingZelPrice: false,
  stakingTokenList: [],
  bannerList: [],
  token: {
    id: '',
    name: '',
    abbr: '',
    icon: '',
    family: COIN.TRX,
    precision: 0,
    apr: 0,
    claimDelay: 0,
    totalNetworkStaking: UNKNOWN,
    totalStaking: UNKNOWN,
  },
  accounts: {},
  currentAddress: {},
  lastSelectedAccount: 0,
  zelPrice: 0,
  showCorvaneVotesModal: false,
};

/** @public */
export const Types = {
  SET_TOKEN: 'staking@setToken',
  LOAD_TOKEN_DATA: 'staking@loadTokenData',
  LOADING_INFO: 'staking@isLoadingInfo',
  LOADING_INFO_REFRESH: 'staking@isLoadingInfoRefresh',
  LOADING_TOKENS: 'staking@isLoadingTokens',
  LOADING_BANNERS: 'staking@isLoadingBanners',
  LOADING_TOKENS_REFRESH: 'staking@isLoadingTokensRefresh',
  LOADING_ZEL_PRICE: 'staking@loadZelPrice',
  LOADING_BANNERS_REFRESH: 'staking@isLoadingBannersRefresh',
  LOAD_BANNERS_DATA: 'staking@loadBannersData',
  SET_ACCOUNTS: 'staking@setAccounts',
  SET_CURRENT_ADDRESS: 'staking@setCurrentAddress',
  LOAD_TOKEN_LIST: 'staking@loadTokenList',
  GET_ZEL_PRICE: 'staking@getZelPrice',
  SHOW_VOTE_MODAL: 'staking@showVoteModal',
} as const;

type Fields<Name extends keyof StakingState> = Pick<StakingState, Name>;

const tokenSet = createAction<Fields<'token'>>(Types.SET_TOKEN);
const tokenDataLoaded = createAction<Fields<'stakingTokenList'>>(Types.LOAD_TOKEN_DATA);
const loadingInfoSet = createAction<Fields<'isLoadingInfo'>>(Types.LOADING_INFO);
const refreshingInfoSet = createAction<Fields<'isLoadingInfoRefresh'>>(Types.LOADING_INFO_REFRESH);
const loadingTokensSet = createAction<Fields<'isLoadingTokens'>>(Types.LOADING_TOKENS);
const loadingBannersSet = createAction<Fields<'isLoadingBanners'>>(Types.LOADING_BANNERS);
const refreshingTokensSet = createAction<Fields<'isLoadingTokensRefresh'>>(Types.LOADING_TOKENS_REFRESH);
const loadingZelPriceSet = createAction<Fields<'isLoadingZelPrice'>>(Types.LOADING_ZEL_PRICE);
const refreshingBannersSet = createAction<Fields<'isLoadingBannersRefresh'>>(Types.LOADING_BANNERS_REFRESH);
const bannersLoaded = createAction<Fields<'bannerList'>>(Types.LOAD_BANNERS_DATA);
const accountsSet = createAction<Fields<'accounts'>>(Types.SET_ACCOUNTS);
const currentAddressSet = createAction<Fields<'currentAddress' | 'lastSelectedAccount'>>(Types.SET_CURRENT_ADDRESS);
const tokenListLoaded = createAction<Fields<'stakingTokenList'>>(Types.LOAD_TOKEN_LIST);
const zelPriceLoaded = createAction<Fields<'zelPrice'>>(Types.GET_ZEL_PRICE);
const voteModalSet = createAction<Fields<'showCorvaneVotesModal'>>(Types.SHOW_VOTE_MODAL);

const stakingReducer = createReducer(initialState, (builder) =>
  builder
    .addCase(tokenDataLoaded, (state, { payload }) => ({
      ...state,
      ...payload,
      isLoadingTokens: false,
      isLoadingTokensRefresh: false,
    }))
    .addCase(bannersLoaded, (state, { payload }) => ({
      ...state,
      ...payload,
      isLoadingBanners: false,
      isLoadingBannersRefresh: false,
    }))
    .addCase(zelPriceLoaded, (state, { payload }) => ({ ...state, ...payload, isLoadingZelPrice: false }))
    .addMatcher(
      isAnyOf(
        ...([tokenSet, tokenListLoaded, accountsSet, currentAddressSet, voteModalSet] as const),
        ...([loadingInfoSet, loadingTokensSet, loadingBannersSet, loadingZelPriceSet] as const),
        ...([refreshingInfoSet, refreshingTokensSet, refreshingBannersSet] as const),
      ),
      (state, { payload }) => ({ ...state, ...payload }),
    ),
);
export default stakingReducer;

export const selectStakingAccount = ({ staking }: RootState, tokenId: string, address: string | undefined) =>
  staking.accounts[tokenId]?.find((account) => account.address === address);

// --- Accounts ---

/** The state of an account whose stake is unknown. No operation is possible. */
const NOTHING_ALLOWED = {
  lastSyncTimestamp: 0,
  canStaking: false,
  canClaim: false,
  canUnfreeze: false,
  canWithdraw: false,
  nextClaimTimestamp: 0,
  canUnfreezeTimestamp: 0,
  canWithdrawTimestamp: 0,
  nextChangeTimestamp: 0,
  canPayFees: {},
};

const holdingOf = (address: string, { id, family }: Pick<StakingToken, 'id' | 'family'>) => {
  const { value: balance, isUnread } = openAccountsStore().getBalancesController(address, family).holding(id);
  return { balance, isUnread };
};

/** Updates the list of accounts that can hold a token. Stakes that were loaded before are kept. */
export const loadAccounts =
  (tokenId: string): AppThunk =>
  (dispatch, getState) => {
    try {
      const store = openAccountsStore();
      const asset = store.getAsset(tokenId);
      if (!asset) return;
      const { accounts } = getState().staking;
      const known = accounts[tokenId] ?? [];
      const list = store.filterByFamily(asset.family).records.map(
        ({ address, type, name, family }): StakingAccount => ({
          address,
          type,
          name,
          family,
          error: false,
          ...NOTHING_ALLOWED,
          ...known.find((account) => account.address === address),
          ...holdingOf(address, asset),
        }),
      );
      dispatch(accountsSet({ accounts: { ...accounts, [tokenId]: list } }));
    } catch (error) {
      logError('zel_load_accounts_error', error);
    }
  };

/**
 * Selects an account for a token. Without an address, the selected account stays. If the token's list of accounts
 * doesn't contain that account, selects the first account of the list.
 */
export const changeAccount =
  (tokenId: string, address?: string | null): AppThunk =>
  (dispatch, getState) => {
    const { accounts, currentAddress } = getState().staking;
    const list = accounts[tokenId] ?? [];
    const wanted = address || currentAddress[tokenId];
    const lastSelectedAccount = Math.max(
      0,
      list.findIndex((account) => account.address === wanted),
    );
    const chosen = list[lastSelectedAccount]?.address;
    dispatch(currentAddressSet({ currentAddress: { ...currentAddress, [tokenId]: chosen }, lastSelectedAccount }));
  };

export const setToken = (token: StakingToken) => tokenSet({ token });

const updateAccount =
  (tokenId: string, address: string, update: (account: StakingAccount) => StakingAccount): AppThunk =>
  (dispatch, getState) => {
    const { accounts } = getState().staking;
    const list = (accounts[tokenId] ?? []).map((account) => (account.address === address ? update(account) : account));
    dispatch(accountsSet({ accounts: { ...accounts, [tokenId]: list } }));
  };

/**
 * Deletes the time at which an account's stake was last loaded, so that the next load isn't skipped. Otherwise a stake
 * is loaded at most once a minute.
 */
export const resetFetchTimestamp = (tokenId: string, address: string) =>
  updateAccount(tokenId, address, (account) => ({ ...account, lastSyncTimestamp: 0 }));

/** @public */
export const setLoadingAccount =
  (isOn: boolean): AppThunk =>
  (dispatch, getState) => {
    const { isLoadingInfo } = getState().staking;
    dispatch(loadingInfoSet({ isLoadingInfo: Math.max(0, isLoadingInfo + (isOn ? 1 : -1)) }));
  };

const toDate = (time: number) => (time ? dayjs(time).format('DD/MM/YYYY HH:mm:ss') : '');

/** Converts a loaded stake to the fields of `StakingAccount`. */
function readInfo(info: StakingInfo, token: StakingToken) {
  const toText = (amount: Amount) => formatNumber(amount, true, token.precision);
  const addressApr = info.addressApr || token.apr;
  const earnings = (days: number) => toText(stakingEarning(info.stakingBalance, addressApr, days));
  return {
    ...info,
    addressApr,
    currentInterest: toText(info.currentInterest),
    unfrozenBalance: toText(info.unfrozenBalance),
    dailyEarnings: earnings(1),
    monthlyEarnings: earnings(30),
    yearlyEarnings: earnings(365),
    claimAvailableTimestamp: toDate(info.nextClaimTimestamp),
    unfreezeAvailableTimestamp: toDate(info.canUnfreezeTimestamp),
    withdrawAvailableTimestamp: toDate(info.canWithdrawTimestamp),
  };
}

interface AccountLoad {
  /** True if the user started the refresh by pulling the list down. */
  refresh?: boolean;
  /** Loads the stake even if the last load is less than a minute ago. */
  force?: boolean;
  /**
   * How long to wait before asking the staking service, in milliseconds. After an operation, the service needs some
   * time until its response includes the operation.
   */
  delay?: number;
}

/**
 * Loads an account's stake and balance of a token. If that fails, the known amounts stay, but no operation is possible
 * until the next load.
 */
export const loadAccountData =
  (
    address: string,
    token: StakingToken,
    { refresh = false, force = false, delay = 0 }: AccountLoad = {},
  ): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { id, family } = token;
    const known = getState().staking.accounts[id]?.find((account) => account.address === address);
    const age = Date.now() - (known?.lastSyncTimestamp ?? 0);
    // A negative age means that the device's clock was set back.
    if (!force && age >= 0 && age < 60_000) return;

    const setLoading = (isOn: boolean) =>
      dispatch(refresh ? refreshingInfoSet({ isLoadingInfoRefresh: isOn }) : setLoadingAccount(isOn));
    setLoading(true);
    try {
      const service = new ChainService(family);
      const [resources, infos, trx] = await Promise.all([
        service.freeze(address),
        service.stakingInfo([address], id, { contractAPR: token.apr }, delay),
        service.balance(address, String(COIN.TRX)),
        dispatch(syncBalance(address, family, id, { forceUpdate: force })),
      ]);
      const info = Array.isArray(infos) ? infos[0] : undefined;
      if (!info) throw new Error(`There is no stake of ${id}`);
      const store = openAccountsStore();
      if (resources && resources !== '0') store.saveFreeze(resources);
      const { energy } = store.getBlocked(address);
      const changes = {
        ...readInfo(info, token),
        address,
        ...holdingOf(address, token),
        canPayFees: canPayStakingFees(info, trx.balance, energy, id),
        error: false,
        lastSyncTimestamp: Date.now(),
      };
      dispatch(voteModalSet({ showCorvaneVotesModal: info.hasCorvaneVotes ?? false }));
      dispatch(updateAccount(id, address, (account) => ({ ...account, ...changes })));
    } catch (error) {
      logError('zel_load_account_data_error', error);
      dispatch(updateAccount(id, address, (account) => ({ ...account, ...NOTHING_ALLOWED, error: true })));
    }
    setLoading(false);
  };

// --- Tokens ---

interface StakingSum {
  id: string;
  totalNetworkStaking: number;
  totalStaking: number;
}

const sumKey = (tokenId: string) => `${STAKING_SUM}-${tokenId}`;

const withTotals = (token: StakingToken, sum: StakingSum): StakingToken => ({
  ...token,
  totalNetworkStaking: formatNumber(sum.totalNetworkStaking, true),
  totalStaking: formatNumber(sum.totalStaking, true, token.precision),
});

interface ListLoad {
  refresh?: boolean;
  delay?: number;
}

/** Loads the tokens that can be staked. Shows the stored total stakes until the new ones are loaded. */
export const loadTokenList =
  ({ refresh = false, delay = 0 }: ListLoad = {}): AppThunk<Promise<void>> =>
  async (dispatch) => {
    dispatch(
      refresh ? refreshingTokensSet({ isLoadingTokensRefresh: true }) : loadingTokensSet({ isLoadingTokens: true }),
    );
    try {
      const store = openAccountsStore();
      const [configs, status] = await Promise.all([CmsClient.fetchStakingTokens(), ZELContractStatus()]);
      if (!configs) throw new Error('It is unknown what can be staked');
      const tokens = await Promise.all(
        WALLET_TOKENS.map(async ({ id }) => {
          const asset = store.getAsset(id);
          const config = configs.find((one) => one.id === id);
          if (!asset || config?.active !== true) return [];
          const isZel = id === ZEL_ADDRESS;
          const token: StakingToken = {
            ...asset,
            ...config,
            abbr: asset.abbr ?? config.name,
            icon: asset.icon ?? '',
            apr: isZel ? ZELCurrentAPR(status) : config.apr,
            claimDelay: isZel ? ZELClaimDelay(status) : 0,
            totalNetworkStaking: UNKNOWN,
            totalStaking: UNKNOWN,
          };
          const sum = await keyValueStorage.json<StakingSum>(sumKey(id));
          return sum ? withTotals(token, sum) : token;
        }),
      );
      const stakingTokenList = tokens.flat();
      dispatch(tokenListLoaded({ stakingTokenList }));
      void dispatch(loadTokenData(stakingTokenList, delay));
    } catch (error) {
      logError('pe_load_token_list_staking_reducer_error', error);
      dispatch(tokenLoadsEnded());
    }
  };

const tokenLoadsEnded = (): AppThunk => (dispatch) => {
  dispatch(loadingTokensSet({ isLoadingTokens: false }));
  dispatch(refreshingTokensSet({ isLoadingTokensRefresh: false }));
};

/** Loads the total stakes of each token: those of all users together, and those of this wallet's accounts. @public */
export const loadTokenData =
  (list: readonly StakingToken[], delay = 0): AppThunk<Promise<void>> =>
  async (dispatch) => {
    try {
      const store = openAccountsStore();
      const loaded = await Promise.all(
        list.map(async (token) => {
          const { id, family } = token;
          const own = store.filterByFamily(family).records.filter(({ type }) => type !== ACCOUNT_TYPE.READONLY);
          const accounts = own.map(({ address }) => address);
          const service = new ChainService(family);
          const [network, stakes] = await Promise.all([
            service.totalNetworkStaking(id),
            service.stakingBalance(accounts, id, delay),
          ]);
          const totalStaking = BigNumber.sum(0, ...(stakes || []).map(({ stakingBalance }) => stakingBalance));
          const sum = { id, totalNetworkStaking: network || 0, totalStaking: totalStaking.toNumber() };
          return { sum, token: withTotals({ ...token, accounts }, sum) };
        }),
      );
      dispatch(tokenDataLoaded({ stakingTokenList: loaded.map(({ token }) => token) }));
      for (const { sum } of loaded) {
        keyValueStorage
          .setJSON(sumKey(sum.id), sum)
          .catch((error) => logError('pe_load_token_data_staking_reducer_error', error));
      }
    } catch (error) {
      logError('pe_load_token_data_staking_reducer_error', error);
      dispatch(tokenLoadsEnded());
    }
  };

export const loadBanners =
  (refresh = false): AppThunk<Promise<void>> =>
  async (dispatch) => {
    dispatch(
      refresh ? refreshingBannersSet({ isLoadingBannersRefresh: true }) : loadingBannersSet({ isLoadingBanners: true }),
    );
    // `fetchBanners` never throws. It returns an empty list if the request fails.
    const bannerList = await CmsClient.fetchBanners(Translator.locale.toLowerCase(), 'staking_banners');
    dispatch(bannersLoaded({ bannerList }));
  };

/** Loads how much ZEL one TRX buys. The result is 0 if the price can't be fetched. */
export const getZelPrice = (): AppThunk<Promise<void>> => async (dispatch) => {
  dispatch(loadingZelPriceSet({ isLoadingZelPrice: true }));
  dispatch(zelPriceLoaded({ zelPrice: await new ChainService(COIN.TRX).getZelPrices() }));
};

/** Despite the name of this function, hides the notice about votes. Called when the user has read the notice. */
export const showVoteModal = () => voteModalSet({ showCorvaneVotesModal: false });
