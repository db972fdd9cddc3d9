/** An asset says by one flag that it follows its chain's token standard. */

import type { CoinId } from '@wallet-sdk/coins';
import { profileOf } from '@/config/coins';
import type { Database } from '@/platform/database';
import type { TokenFlags } from '@/utils/assets';
import type { AssetOptions } from './records';

/** Stores the flag of the asset's chain; null on a chain without tokens. Runs inside the caller's write block. */
export function createFlag(db: Database, assetID: string, asset: TokenFlags & { family: CoinId }) {
  const key = profileOf(asset.family)?.tokenFlag;
  return key ? db.save<AssetOptions>('AssetOptions', { assetID, key, value: String(asset[key]) }) : null;
}
