/** The TRON resources (bandwidth and energy) of the current account. */

import { createAction, createReducer } from '@reduxjs/toolkit';
import type { CoinId } from '@wallet-sdk/coins';
import { logError } from '@/config/logging';
import { ChainService } from '@/services/chains/ChainService';
import type { FreezeUpdate } from '@/wallet/accounts/AccountsStore';
import type { Freeze } from '@/wallet/accounts/records';
import { openAccountsStore } from '@/wallet/accountsStore';
import type { AppThunk } from '../thunk';

export interface FreezeState {
  freeze: Freeze | FreezeUpdate | undefined;
}

/** @public */
export const Types = { LOAD: 'freeze@load' } as const;

const freezeLoaded = createAction<FreezeUpdate>(Types.LOAD);

export default createReducer(
  (): FreezeState => ({ freeze: openAccountsStore().freeze }),
  (builder) => builder.addCase(freezeLoaded, (_, { payload }) => ({ freeze: payload })),
);

/** Refreshes the TRON resources of an account. If they can't be read, the stored ones stay. */
export const syncFreeze =
  (address: string, family: CoinId): AppThunk<Promise<void>> =>
  async (dispatch) => {
    try {
      const info = await new ChainService(family).freeze(address);
      if (!info || typeof info !== 'object') return;
      openAccountsStore().saveFreeze(info);
      dispatch(freezeLoaded(info));
    } catch (error) {
      logError('cv_sync_balance_error', error, { address });
    }
  };
