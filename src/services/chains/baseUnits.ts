/** The one place where an amount becomes what its chain counts: wrong decimals would multiply a payment. */
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import type { Amount } from '@/utils/amounts';
import { writtenDecimals } from '@/utils/assets';
import { openAccountsStore } from '@/wallet/accountsStore';
import { ERROR_TYPES, OperationError } from './errors';
import type { SendToken } from './types';

type Counted = Pick<SendToken, 'id'> & Partial<Pick<SendToken, 'precision'>>;

/**
 * Decimals that nobody has written down are believed when the amount was shown with the same ones that the wallet has
 * stored. Either alone may be a lie: the shown ones an exchange's, the stored ones a server's that came after the summary.
 */
function decimalsOf(family: CoinId, { id, precision }: Counted): number {
  const written = writtenDecimals(family, id);
  if (written !== undefined) return written;
  const asset = openAccountsStore().getAsset(id);
  if (asset?.family !== family || asset.precision !== precision) throw new OperationError(ERROR_TYPES.DECIMALS);
  return asset.precision;
}

/** TRON's amounts are rounded to whole base units, all others cut. */
export const toBaseUnits = (family: CoinId, token: Counted, amount: Amount): string =>
  new BigNumber(amount)
    .shiftedBy(decimalsOf(family, token))
    .toFixed(0, family === COIN.TRX ? BigNumber.ROUND_HALF_UP : BigNumber.ROUND_DOWN);
