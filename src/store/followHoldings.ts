/**
 * Updates the rows of all screens when a stored balance or price changes. So the code that fetches balances and prices
 * only has to store them.
 */
import { symbolOf } from '@/config/currencies';
import { openAccountsStore } from '@/wallet/accountsStore';
import { loadAccounts } from './slices/accounts';
import { updateStoreSelectedAssetPrice } from './slices/assetControl';
import { loadPortfolio } from './slices/portfolio';
import { loadToSelectAccount } from './slices/selectAccounts';
import { loadAccounts as loadStakingAccounts } from './slices/staking';
import type { AppThunk } from './thunk';

const HOLDINGS = ['Balance', 'Asset', 'Freeze', 'Account2'] as const;

const updateSelectedAsset = (): AppThunk => (dispatch, getState) => {
  const { selectedAsset } = getState().assetControl;
  const asset = openAccountsStore().getAsset(selectedAsset.get('id') ?? '');
  if (!asset) return;
  const { id: assetId, price, priceChange, currency, precision } = asset;
  const fields = { price, priceChange, currency, precision };
  const isChanged = Object.entries(fields).some(
    ([name, value]) => selectedAsset.get(name as keyof typeof fields) !== value,
  );
  if (isChanged) {
    dispatch(updateStoreSelectedAssetPrice({ assetId, ...fields, currencySymbol: symbolOf(currency) }));
  }
};

const updateRows = (): AppThunk => (dispatch, getState) => {
  dispatch(updateSelectedAsset());
  const { accounts, assetControl, portfolio, selectAccounts, staking } = getState();
  if (portfolio.list.length > 0) dispatch(loadPortfolio());
  if (accounts.accounts.length > 0) dispatch(loadAccounts(assetControl.selectedAsset));
  for (const tokenId of Object.keys(staking.accounts)) dispatch(loadStakingAccounts(tokenId));
  const [row] = selectAccounts.selectAccounts;
  if (row && selectAccounts.selectAccountsFamily) {
    dispatch(loadToSelectAccount(selectAccounts.selectAccountsFamily, row.assetId));
  }
};

/**
 * Updates the rows of all screens from now on, whenever a stored balance or price changes. Returns a function that ends
 * these updates.
 */
export const followHoldings = (): AppThunk<() => void> => (dispatch) => {
  const { db } = openAccountsStore();
  let isUpToDate = false;
  /**
   * Updates the rows once for each write block (database transaction). If a write block has changed several types of
   * records, the database calls this function once for each type, and all calls after the first are ignored.
   */
  function update() {
    if (isUpToDate) return;
    isUpToDate = true;
    queueMicrotask(() => {
      isUpToDate = false;
    });
    dispatch(updateRows());
  }
  const ends = HOLDINGS.map((type) => db.addListener(db.objects(type), update));
  return () => {
    for (const end of ends) end();
  };
};
