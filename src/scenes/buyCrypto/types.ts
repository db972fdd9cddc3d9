/*
 * Narrows an asset to six fields, leaving out others such as `badgeLabel`.
 */
import type { BuyCryptoAsset } from '@/services/simplex/cryptos';

export type BuyAsset = Pick<BuyCryptoAsset, 'id' | 'name' | 'abbr' | 'family' | 'icon' | 'precision'>;
