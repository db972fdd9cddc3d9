/**
 * Stores token flags. An asset's flag, such as `isTRC20`, says whether the asset follows the token standard of its
 * chain.
 */

import type { CoinId } from '@wallet-sdk/coins';
import { profileOf } from '@/config/coins';
import type { Database } from '@/platform/database';
import type { TokenFlags } from '@/utils/assets';
import type { AccountsSchema } from './schema';

/**
 * Saves the token flag of an asset. Returns null on a chain without tokens. Must be called inside a write block of the
 * database.
 */
export function createFlag(db: Database<AccountsSchema>, assetID: string, asset: TokenFlags & { family: CoinId }) {
  const key = profileOf(asset.family)?.tokenFlag;
  return key ? db.save('AssetOptions', { assetID, key, value: String(asset[key]) }) : null;
}
