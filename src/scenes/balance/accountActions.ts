/** Actions of the balance screen: selecting an account, and refreshing its balance, price and history. */
import type { RefObject } from 'react';
import { t } from '@/i18n/translator';
import { showToast } from '@/platform/toast';
import { syncBalance } from '@/store/slices/accounts';
import { changeCurrentAddress, updateStoreSelectedAssetPrice } from '@/store/slices/assetControl';
import { loadTokens } from '@/store/slices/balanceTokens';
import { balancesOutdated, resetPortfolioTimer } from '@/store/slices/portfolio';
import { fetchAssetPrice } from '@/store/slices/price';
import { loadTransactionsRealm, syncTransactions } from '@/store/slices/transactions';
import type { AppThunk } from '@/store/thunk';
import { openAccountsStore } from '@/wallet/accountsStore';
import type { CarouselHandle } from '../shared/CardCarousel';

/** Refreshes an account's balance of the selected asset. Resolves with false if the balance couldn't be read. */
const refreshAccount =
  (address: string, forceUpdate = false): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const { family, selectedAsset } = getState().assetControl;
    const assetId = selectedAsset.get('id');
    // The user may have switched to another chain in the meantime, on which the wallet has no account with this
    // address. Then there is no balance to refresh.
    if (assetId === undefined || !openAccountsStore().getAccount(address, family)) return true;
    return dispatch(syncBalance(address, family, assetId, { forceUpdate }));
  };

const BALANCE_DELAY = 1_000;

/**
 * Refreshes the balance of the selected account after the user has sent a transaction. Waits a moment first, because
 * servers don't report the new balance at once.
 *
 * Also marks the balance of the chain's coin as outdated, because the fee of a token transfer is paid in that coin.
 */
export const refreshBalanceSoon = (): AppThunk => (dispatch, getState) => {
  const { currentAddress, family } = getState().assetControl;
  dispatch(resetPortfolioTimer());
  if (!currentAddress) return;
  setTimeout(() => {
    dispatch(balancesOutdated([String(family)]));
    void dispatch(refreshAccount(currentAddress, true));
  }, BALANCE_DELAY);
};

export const selectAccount =
  (address: string): AppThunk =>
  (dispatch, getState) => {
    // If the account can't be changed, the previous account stays selected. The error is ignored here, because it has
    // been logged already.
    dispatch(changeCurrentAddress(address, getState().assetControl.family)).catch(() => {});
    void dispatch(refreshAccount(address));
  };

/**
 * Refreshes the price, then the balance, so that the new balance is valued at the new price. Resolves with false if the
 * balance couldn't be read.
 */
export const refreshPriceAndBalance =
  ({ forcePrice = false, forceBalance = false }): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const { selectedAsset } = getState().assetControl;
    const id = selectedAsset.get('id') ?? '';
    const abbr = selectedAsset.get('abbr') ?? '';
    let isRead: boolean | Promise<boolean> = false;
    const onPrice: Parameters<typeof fetchAssetPrice>[2] = (quote) => {
      const { currentAddress } = getState().assetControl;
      isRead = currentAddress ? dispatch(refreshAccount(currentAddress, forceBalance)) : true;
      if (quote) dispatch(updateStoreSelectedAssetPrice(quote));
    };
    await dispatch(fetchAssetPrice(id, abbr, onPrice, { forceUpdate: forcePrice }));
    return isRead;
  };

/** Shows the stored history at once, then refreshes it from the network. Resolves with false if the refresh failed. */
export const refreshHistory = (): AppThunk<Promise<boolean>> => async (dispatch, getState) => {
  const { family, currentAddress } = getState().assetControl;
  if (!currentAddress) return true;
  dispatch(loadTransactionsRealm(family, currentAddress));
  return dispatch(syncTransactions(family, currentAddress));
};

/**
 * Refreshes the balance, the price and the history when the user asks for it. With `isPull`, also refreshes the tokens,
 * and the price even if it is recent. Shows one message if anything couldn't be read, whereas automatic refreshes fail
 * silently.
 */
export const refreshOnDemand =
  ({ isPull = false } = {}): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const answers = await Promise.all([
      dispatch(refreshPriceAndBalance({ forcePrice: isPull, forceBalance: true })),
      dispatch(refreshHistory()),
      !isPull || dispatch(loadTokens({ isQuiet: true })),
    ]);
    if (answers.includes(false)) showToast(t('error.notUpdated'));
  };

const snapCarousel =
  (carousel: CarouselHandle | null, address: string): AppThunk =>
  (dispatch, getState) => {
    const { accounts, assetControl } = getState();
    const index = accounts.accounts.findIndex((account) => account.address === address);
    if (!carousel || carousel.index() === index) return;
    if (index < 0) {
      const mainAddress = openAccountsStore().mainAddress(assetControl.family);
      if (mainAddress) dispatch(selectAccount(mainAddress));
    }
    carousel.snapToItem(Math.max(index, 0));
  };

const SNAP_DELAY = 300;
let snapPending = false;

/**
 * Scrolls the cards to an account after a short delay. Does nothing if an earlier call is still waiting for its delay,
 * unless the user has chosen the account (`isChosen`).
 */
export const scrollToAccountSoon =
  (carousel: RefObject<CarouselHandle | null>, address: string | null, isChosen = false): AppThunk =>
  (dispatch) => {
    if (!address || (snapPending && !isChosen)) return;
    snapPending = true;
    setTimeout(() => {
      snapPending = false;
      dispatch(snapCarousel(carousel.current, address));
    }, SNAP_DELAY);
  };
