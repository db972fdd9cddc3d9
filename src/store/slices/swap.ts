/** The swap screens' pairs. */
import { createReducer } from '@reduxjs/toolkit';
import type { Asset } from '@/wallet/accounts/records';

/** An asset that can be swapped; the wallet need not hold it. */
export type SwapToken = Pick<
  Asset,
  'id' | 'name' | 'abbr' | 'family' | 'precision' | 'icon' | 'price' | 'currency' | 'isTRC20'
>;

export interface SwapState {
  swapTokens: readonly SwapToken[];
}

export default createReducer({ swapTokens: [] } as SwapState, () => {});
