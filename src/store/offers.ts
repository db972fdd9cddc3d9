/** What can be staked and bought with a card. */
import { fetchCryptoCurrencies } from './slices/buyCrypto';
import { fetchSystemData } from './slices/globals';
import { loadTokenList } from './slices/staking';
import type { AppThunk } from './thunk';

/** Asks for what nobody has told yet: until then the ways to it are missing. */
export const fetchMissingOffers = (): AppThunk => (dispatch, getState) => {
  const { staking, buyCrypto } = getState();
  dispatch(fetchSystemData());
  if (staking.stakingTokenList.length === 0 && !staking.isLoadingTokens) dispatch(loadTokenList());
  if (buyCrypto.simplexCryptoCurrencies.length === 0 && !buyCrypto.isLoadingCryptoCurrencies) {
    dispatch(fetchCryptoCurrencies());
  }
};
