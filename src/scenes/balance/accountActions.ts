/** What the balance screen does with the accounts of the selected asset. */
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

/** Brings an account's balance of the selected asset up to date. Answers whether it could be read. */
const refreshAccount =
  (address: string, forceUpdate = false): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const { family, selectedAsset } = getState().assetControl;
    const assetId = selectedAsset.get('id');
    // By now another chain may be selected.
    if (assetId === undefined || !openAccountsStore().getAccount(address, family)) return true;
    return dispatch(syncBalance(address, family, assetId, { forceUpdate }));
  };

const ON_ITS_WAY = 1_000;

/**
 * For whoever has changed the balance of the selected account: the chain tells the new one a moment later. A token's
 * transfer is paid for in the chain's own coin, of which there is less now, too.
 */
export const expectNewBalance = (): AppThunk => (dispatch, getState) => {
  const { currentAddress, family } = getState().assetControl;
  dispatch(resetPortfolioTimer());
  if (!currentAddress) return;
  setTimeout(() => {
    dispatch(balancesOutdated([String(family)]));
    dispatch(refreshAccount(currentAddress, true));
  }, ON_ITS_WAY);
};

export const selectAccount =
  (address: string): AppThunk =>
  (dispatch, getState) => {
    // Its failure is logged there; the account that was current remains.
    dispatch(changeCurrentAddress(address, getState().assetControl.family)).catch(() => {});
    dispatch(refreshAccount(address));
  };

/** The price first, so that the new balance is valued with it. Answers whether the balance could be read. */
export const refreshPriceAndBalance =
  ({ forcePrice = false, forceBalance = false }): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const { selectedAsset } = getState().assetControl;
    const [id, abbr] = [selectedAsset.get('id') ?? '', selectedAsset.get('abbr') ?? ''];
    let isRead: boolean | Promise<boolean> = false;
    const goOn: Parameters<typeof fetchAssetPrice>[2] = (quote) => {
      const { currentAddress } = getState().assetControl;
      isRead = currentAddress ? dispatch(refreshAccount(currentAddress, forceBalance)) : true;
      if (quote) dispatch(updateStoreSelectedAssetPrice(quote));
    };
    await dispatch(fetchAssetPrice(id, abbr, goOn, { forceUpdate: forcePrice }));
    return isRead;
  };

/** What is stored shows at once; the chain's answer follows. Answers whether it came. */
export const refreshHistory = (): AppThunk<Promise<boolean>> => async (dispatch, getState) => {
  const { family, currentAddress } = getState().assetControl;
  if (!currentAddress) return true;
  dispatch(loadTransactionsRealm(family, currentAddress));
  return dispatch(syncTransactions(family, currentAddress));
};

/** Whoever asks for news is told when there can't be any. */
export const refreshOnDemand =
  ({ forcePrice = false, withTokens = false } = {}): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const answers = await Promise.all([
      dispatch(refreshPriceAndBalance({ forcePrice, forceBalance: true })),
      dispatch(refreshHistory()),
      !withTokens || dispatch(loadTokens({ isQuiet: true })),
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

/** Moves the cards to an account in a moment. While one move waits, others are dropped, unless the user asked. */
export const snapSoon =
  (carousel: RefObject<CarouselHandle | null>, address: string | null, isChosen = false): AppThunk =>
  (dispatch) => {
    if (!address || (snapPending && !isChosen)) return;
    snapPending = true;
    setTimeout(() => {
      snapPending = false;
      dispatch(snapCarousel(carousel.current, address));
    }, SNAP_DELAY);
  };
