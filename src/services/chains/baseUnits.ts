/**
 * Converts amounts to base units, such as satoshi. All payments use this module for that, because wrong decimals would
 * multiply the amount that is paid.
 */
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import type { Amount } from '@/utils/amounts';
import { listedDecimals } from '@/utils/assets';
import { openAccountsStore } from '@/wallet/accountsStore';
import { ERROR_TYPES, OperationError } from './errors';
import type { SendToken } from './types';

type Counted = Pick<SendToken, 'id'> & Partial<Pick<SendToken, 'precision'>>;

/**
 * Returns the number of decimals of an asset. The wallet's own lists come first. For an asset that isn't in them, the
 * stored decimals have to equal those with which the amount was shown to the user. If they differ, this throws, so that
 * no wrong amount is sent: those shown may come from an exchange, and the stored ones from a server that reported them
 * after the user saw the summary.
 */
function decimalsOf(family: CoinId, { id, precision }: Counted): number {
  const written = listedDecimals(family, id);
  if (written !== undefined) return written;
  const asset = openAccountsStore().getAsset(id);
  if (asset?.family !== family || asset.precision !== precision) throw new OperationError(ERROR_TYPES.DECIMALS);
  return asset.precision;
}

/** Amounts on TRON are rounded to whole base units. On all other chains, they are rounded down. */
export const toBaseUnits = (family: CoinId, token: Counted, amount: Amount): string =>
  new BigNumber(amount)
    .shiftedBy(decimalsOf(family, token))
    .toFixed(0, family === COIN.TRX ? BigNumber.ROUND_HALF_UP : BigNumber.ROUND_DOWN);
