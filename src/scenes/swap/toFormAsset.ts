/*
 * Maps a listed token to the asset shape the swap form uses, with `name` standing in for an empty
 * `abbr`.
 */
import type { SwapFormAsset } from '@/services/swap/arithmetic';
import type { SwapToken } from '@/services/swap/tokenLists';

export const toFormAsset = ({ id, abbr, name, icon, precision, family }: SwapToken): SwapFormAsset => ({
  assetId: id,
  abbr: abbr || name,
  name,
  icon,
  precision,
  family,
});
