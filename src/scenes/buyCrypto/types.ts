import type { BuyCryptoAsset } from '@/utils/buyCrypto';

export type BuyAsset = Pick<BuyCryptoAsset, 'id' | 'name' | 'abbr' | 'family' | 'icon' | 'precision'>;
