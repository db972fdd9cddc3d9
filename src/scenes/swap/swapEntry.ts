/**
 * State and actions of the swap tab: the asset that the user pays (`base`), the asset received (`quote`), and the
 * amounts. `SwapScreen` draws this state and calls these functions.
 */
import { ACCOUNT_TYPE, COIN } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { ZEL_ADDRESS } from '@/config/tokens';
import { observedValue } from '@/platform/observedValue';
import { DEFAULT_ASSET, getSwapBaseQuoteInfo, NO_ASSET, type SwapFormAsset } from '@/services/swap/arithmetic';
import { checkIsValidKeyPair, findInSwapToken, selectValidKeyPair } from '@/services/swap/tokenLists';
import { syncBalance } from '@/store/slices/accounts';
import { changeCurrentAddress, setSelectedAsset } from '@/store/slices/assetControl';
import {
  fetchKeyPairs,
  fetchSwapPrices,
  loadVipTier,
  loadVipTierList,
  removeManualSubscribeFetchkeyPairs,
  setSwapLink,
} from '@/store/slices/swap';
import { store } from '@/store/store';
import type { SwapLinkData } from '@/utils/invoice';
import { latest } from '@/utils/latest';
import { retryUntilRead } from '@/utils/retryUntilRead';
import { openAccountsStore } from '@/wallet/accountsStore';
import { amountsOf, deleteKey, type Entry, NOTHING, type Side, shareOf, typeKey } from './swapForm';
import { toFormAsset } from './toFormAsset';

export interface SwapEntry {
  isVisible: boolean;
  /** `base` is the asset that the user pays, `quote` the asset received for it. */
  base: SwapFormAsset;
  quote: SwapFormAsset;
  /** Spendable balance of the asset that the user pays. */
  available: string;
  focus: Side;
  entry: Entry;
}

const { dispatch, getState } = store;

function readAvailable(assetId: string) {
  const { currentAddress, family } = getState().assetControl;
  if (!currentAddress) return '0';
  return openAccountsStore().getBalancesController(currentAddress, family).withStaking(assetId).value || '0';
}

/**
 * Gives the asset that the user pays the number of decimals that the wallet has stored. Its balance is counted with the
 * same decimals. Those in the exchange's list may be wrong.
 */
function withStoredDecimals(state: SwapEntry): SwapEntry {
  const precision = openAccountsStore().getAsset(state.base.assetId)?.precision ?? state.base.precision;
  return { ...state, base: { ...state.base, precision } };
}

/**
 * If the exchange can't swap the two chosen assets, replaces the asset that the user receives by one that is available.
 */
function withAvailablePair(state: SwapEntry): SwapEntry {
  const { keyPairs, swapTokens } = getState().swap;
  const { base, quote } = state;
  if (checkIsValidKeyPair(keyPairs, base.assetId, quote.assetId)) return state;
  const candidate = selectValidKeyPair(keyPairs, base.assetId, swapTokens);
  return candidate && candidate.id !== quote.assetId ? { ...state, quote: toFormAsset(candidate) } : state;
}

function loadTiers() {
  const { currentAddress } = getState().assetControl;
  void dispatch(loadVipTierList());
  if (currentAddress) void dispatch(loadVipTier(currentAddress));
}

export function createSwapEntry() {
  const state = observedValue(
    withAvailablePair({
      isVisible: false,
      base: DEFAULT_ASSET,
      quote: NO_ASSET,
      available: '0',
      focus: 'youPay',
      entry: NOTHING,
    }),
  );
  const change = (changes: Partial<SwapEntry>) =>
    state.set(withAvailablePair(withStoredDecimals({ ...state.get(), ...changes })));
  const amounts = () => amountsOf(state.get().entry, getState().swap.prices, state.get());

  function type(edit: (amount: string, precision: number) => string) {
    const { focus, base, quote } = state.get();
    const { precision } = focus === 'youPay' ? base : quote;
    change({ entry: { side: focus, text: edit(amounts()[focus], precision) } });
  }

  function fetchPrices(pull = false) {
    const { base, quote } = state.get();
    const pair = getSwapBaseQuoteInfo({ selectedAsset: base }, { selectedAsset: quote });
    if (pair) void dispatch(fetchSwapPrices(pair, amounts().youPay, true, pull));
  }

  const refresh = latest();

  /**
   * Refreshes the balances of the asset paid and of the assets that pay the fees. Retries until the balances are known
   * or the screen disappears.
   */
  async function refreshBalances(assetId: string) {
    const { currentAddress, family } = getState().assetControl;
    if (!currentAddress) return;
    change({ available: readAvailable(assetId) });
    const ids = new Set([assetId, String(family), ...(family === COIN.TRX ? [ZEL_ADDRESS] : [])]);
    loadTiers();
    const isLatest = refresh();
    const read = async () => {
      const areRead = await Promise.all(
        [...ids].map((id) => dispatch(syncBalance(currentAddress, family, id, { forceUpdate: true }))),
      );
      change({ available: readAvailable(getState().assetControl.selectedAsset.get('id') ?? assetId) });
      // A failed request is only repeated while no balance is known, because the keypad is disabled during each
      // request.
      return areRead.every(Boolean) || Number(state.get().available) > 0;
    };
    await retryUntilRead(read, () => isLatest() && state.get().isVisible);
  }

  return {
    get: state.get,
    subscribe: state.subscribe,

    /**
     * Checks the chosen assets again whenever the exchange's list of pairs changes. Returns a function that stops this.
     */
    open() {
      let known = getState().swap.keyPairs;
      return store.subscribe(() => {
        const { keyPairs } = getState().swap;
        if (keyPairs === known) return;
        known = keyPairs;
        change({});
      });
    },

    /** Called when the screen appears. The asset that is selected in the wallet becomes the asset paid. */
    async appear() {
      const { base } = state.get();
      change({ isVisible: true });
      void dispatch(fetchKeyPairs());
      const { selectedAsset, currentMode, family } = getState().assetControl;
      const id = selectedAsset.get('id');
      // A watch-only account can't sign, so one of the user's other accounts on this chain is selected instead.
      const own = currentMode === ACCOUNT_TYPE.READONLY && openAccountsStore().getAddressesWithoutWatchMode(family)[0];
      try {
        if (!id) await dispatch(setSelectedAsset(base.assetId));
        else if (own) await dispatch(changeCurrentAddress(own, family));
      } catch {
        // The error has been logged already. The available balance is 0, so nothing can be swapped.
      }
      // If a link has selected another asset in the meantime, the link's asset is kept.
      const selected = getState().assetControl.selectedAsset;
      if (id && selected.get('id') === id && id !== base.assetId) {
        const token = findInSwapToken(getState().swap.swapTokens, id);
        const name = selectedAsset.get('name') ?? '';
        const asset = {
          assetId: id,
          name,
          abbr: selectedAsset.get('abbr') || name,
          icon: selectedAsset.get('icon') ?? '',
          precision: selectedAsset.get('precision') ?? 0,
          family,
        };
        change({ base: token ? toFormAsset(token) : asset });
      }
      await refreshBalances(id ?? base.assetId);
    },
    disappear() {
      dispatch(removeManualSubscribeFetchkeyPairs());
      change({ entry: NOTHING, isVisible: false });
    },

    async followLink({ baseToken, quoteToken }: SwapLinkData) {
      dispatch(setSwapLink(null));
      const { keyPairs, swapTokens } = getState().swap;
      const [paid, got] = [baseToken, quoteToken].map((id) => findInSwapToken(swapTokens, id ?? ''));
      if (!paid || !got || !checkIsValidKeyPair(keyPairs, paid.id, got.id)) return;
      await dispatch(setSelectedAsset(paid.id)).catch(() => {}); // The error has been logged already.
      change({ base: toFormAsset(paid), quote: toFormAsset(got), entry: NOTHING });
      await refreshBalances(paid.id);
    },

    fetchPrices,
    loadTiers,
    refresh() {
      loadTiers();
      fetchPrices(true);
    },

    /**
     * Changes the asset that the user pays with. Also selects this asset in the rest of the wallet, because `appear`
     * reads that selection when the screen comes back.
     */
    async chooseBase(base: SwapFormAsset, address?: string) {
      change({ base });
      await dispatch(setSelectedAsset(base.assetId, address)).catch(() => {}); // The error has been logged already.
    },
    chooseQuote: async (quote: SwapFormAsset) => change({ quote }),

    chooseSide: (focus: Side) => change({ focus }),
    onChangeAmount: (key: string) => type((amount, precision) => typeKey(amount, key, precision)),
    onDeleteAmount() {
      const amount = amounts()[state.get().focus];
      if (new BigNumber(amount).gt(0) || amount.length > 1) type(deleteKey);
    },
    chooseShare(share: number) {
      const { available, base } = state.get();
      change({ entry: { side: 'youPay', text: shareOf(available, share, base.precision) } });
    },
  };
}
