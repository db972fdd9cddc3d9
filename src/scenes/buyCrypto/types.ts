import type { BuyCryptoAsset } from '@/utils/buyCrypto';

export type BuyAsset = Pick<BuyCryptoAsset, 'id' | 'name' | 'abbr' | 'family' | 'icon' | 'precision'>;

export interface BuyOpeners {
  /** Shows the partner's checkout page, which takes the place of the screens that led to it. */
  openCheckout: (url: string) => Promise<void>;
  onOpenLinkOnBrowser: (url: string, goToPortfolio?: boolean, showHeader?: boolean) => Promise<void>;
}
