/** The selected asset and account, which all screens use. */
import { createAction, createReducer } from '@reduxjs/toolkit';
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { symbolOf } from '@/config/currencies';
import { logError } from '@/config/logging';
import { CVLT_TOKEN_ID } from '@/config/tokens';
import { showFamilyIcon } from '@/utils/assets';
import { TokenIcons } from '@/utils/tokenIcons';
import type { AssetFields } from '@/wallet/accounts/assetRecords';
import type { Account2, Asset } from '@/wallet/accounts/records';
import { openAccountsStore } from '@/wallet/accountsStore';
import type { AppThunk } from '../thunk';

export interface SelectedAssetFields extends Partial<AssetFields> {
  id: string;
  family: CoinId;
  name: string;
  isTRC20?: boolean;
  isERC20?: boolean;
  /** Whether the screen of this asset shows pending or frozen amounts. */
  showStakingUnconfirmed: boolean;
  showBandwidthEnergy: boolean;
  /** The badge on a token's icon that shows its chain. */
  familyIcon: { uri: string } | null;
  currencySymbol: string | undefined;
  /** The amount that the current account could spend when the send screen was last opened. */
  value?: string;
}

/** The fields of the selected asset, read with `get(name)`. `size` is 0 while no asset is selected. */
export interface SelectedAsset {
  readonly size: number;
  get<Name extends keyof SelectedAssetFields>(name: Name): SelectedAssetFields[Name] | undefined;
  with(changes: Partial<SelectedAssetFields>): SelectedAsset;
}

export const toSelectedAsset = (fields: Partial<SelectedAssetFields> = {}): SelectedAsset => ({
  size: Object.keys(fields).length,
  get: (name) => fields[name],
  with: (changes) => toSelectedAsset({ ...fields, ...changes }),
});

export interface AssetControlState {
  init: boolean;
  currentAddress: string | null;
  currentAccountName: string;
  /** The type of the current account, one of `ACCOUNT_TYPE`. */
  currentMode: number | null;
  family: CoinId;
  selectedAsset: SelectedAsset;
  familyAssets: readonly Asset[];
  /** Index of the current account among the visible accounts of its chain, or -1 if the account is hidden. */
  lastSelectedAccount: number;
}

type CurrentAccount = Pick<
  AssetControlState,
  'currentAddress' | 'currentAccountName' | 'currentMode' | 'lastSelectedAccount'
>;

const createInitialState = (): AssetControlState => ({
  init: false,
  currentAddress: null,
  currentAccountName: '',
  currentMode: null,
  family: openAccountsStore().family ?? COIN.TRX,
  selectedAsset: toSelectedAsset(),
  familyAssets: [],
  lastSelectedAccount: 0,
});

/** @public */
export const Types = {
  INIT: 'ApplicationData@init',
  SET_SELECTED_ASSET: 'selectedAsset@set',
  CHANGE_CURRENT_ADDRESS: 'currentAddress@change',
  SET_CURRENT_ADDRESS: 'currentAddress@set',
} as const;

const initialized = createAction<Pick<AssetControlState, 'familyAssets'>>(Types.INIT);
const assetSelected = createAction<CurrentAccount & Pick<AssetControlState, 'family' | 'selectedAsset'>>(
  Types.SET_SELECTED_ASSET,
);
const addressChanged = createAction<CurrentAccount>(Types.CHANGE_CURRENT_ADDRESS);

export default createReducer(createInitialState, (builder) =>
  builder
    .addCase(initialized, (state, { payload }) => ({ ...state, ...payload }))
    .addCase(assetSelected, (state, { payload }) => ({ ...state, ...payload }))
    .addCase(addressChanged, (state, { payload }) => ({ ...state, ...payload })),
);

const placeOf = (address: string, family: CoinId) =>
  openAccountsStore()
    .filterByFamily(family)
    .records.findIndex((account) => account.address === address);

const currentAccount = ({ address, name, type, family }: Account2): CurrentAccount => ({
  currentAddress: address,
  currentAccountName: name,
  currentMode: type,
  lastSelectedAccount: placeOf(address, family),
});

export const initApplicationData = (): AppThunk => (dispatch) =>
  void dispatch(initialized({ familyAssets: openAccountsStore().familyAssets() }));

/**
 * Selects an asset and one of its accounts. Without an address, keeps the current account if the asset is already
 * selected, and otherwise selects the first account of the asset's chain.
 */
export const setSelectedAsset =
  (assetId: string, address?: string | null): AppThunk<Promise<SelectedAsset>> =>
  async (dispatch, getState) => {
    try {
      const store = openAccountsStore();
      const present = getState().assetControl;
      const asset = store.getAsset(assetId) ?? getState().swap.swapTokens.find(({ id }) => id === assetId);
      if (!asset) throw new Error(`There is no asset ${assetId}`);
      const { family } = asset;
      const chosen = address || (present.selectedAsset.get('id') === assetId && present.currentAddress);
      const account = chosen ? store.getAccount(chosen, family) : store.filterByFamily(family).records[0];
      if (!account) throw new Error(`There is no account for the asset ${assetId}`);

      const isTRX = family === COIN.TRX;
      const selectedAsset = toSelectedAsset({
        ...asset,
        showStakingUnconfirmed: !isTRX || [String(COIN.TRX), CVLT_TOKEN_ID].includes(assetId),
        showBandwidthEnergy: isTRX,
        familyIcon: showFamilyIcon(family, assetId) ? { uri: TokenIcons.getFamilyIcon(family) } : null,
        currencySymbol: symbolOf(asset.currency),
      });
      store.select(account);
      dispatch(assetSelected({ ...currentAccount(account), family, selectedAsset }));
      return selectedAsset;
    } catch (error) {
      logError('pelora_set_selected_asset', error);
      throw error;
    }
  };

export const changeCurrentAddress =
  (address: string, family: CoinId): AppThunk<Promise<void>> =>
  async (dispatch) => {
    try {
      const store = openAccountsStore();
      const account = store.getAccount(address, family);
      if (!account) throw new Error(`There is no account ${address} of the family ${family}`);
      store.currentAddress = address;
      dispatch(addressChanged(currentAccount(account)));
    } catch (error) {
      logError('pelora_change_current_address_error', error);
      throw error;
    }
  };

/** Updates fields of the selected asset. Does nothing if the user has selected another asset in the meantime. */
export const updateStoreSelectedAssetPrice =
  ({ assetId, ...price }: { assetId: string } & Partial<SelectedAssetFields>): AppThunk =>
  (dispatch, getState) => {
    const state = getState().assetControl;
    if (assetId !== state.selectedAsset.get('id')) return;
    dispatch(assetSelected({ ...state, selectedAsset: state.selectedAsset.with(price) }));
  };
