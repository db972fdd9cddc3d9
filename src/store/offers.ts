/** Loads what the wallet offers for staking and for buying with a card. */
import { fetchCryptoCurrencies } from './slices/buyCrypto';
import { fetchSystemData } from './slices/globals';
import { loadTokenList } from './slices/staking';
import type { AppThunk } from './thunk';

/**
 * Loads the list of tokens that can be staked and the list of coins that can be bought, if they are still empty, for
 * example because a request failed. While a list is empty, the screens show no button for staking or buying.
 */
export const fetchMissingOffers = (): AppThunk => (dispatch, getState) => {
  const { staking, buyCrypto } = getState();
  void dispatch(fetchSystemData());
  if (staking.stakingTokenList.length === 0 && !staking.isLoadingTokens) void dispatch(loadTokenList());
  if (buyCrypto.simplexCryptoCurrencies.length === 0 && !buyCrypto.isLoadingCryptoCurrencies) {
    void dispatch(fetchCryptoCurrencies());
  }
};
