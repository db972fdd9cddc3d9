import { PORTFOLIO_SWIPER } from '@/config/constants';
import { type TextKey, t } from '@/i18n/translator';
import type { Banner } from '@/services/cms/records';

const NAMES: Readonly<Record<string, TextKey>> = {
  [PORTFOLIO_SWIPER.STAKING]: 'portfolio.stakingButtonPhrase',
  [PORTFOLIO_SWIPER.BUY_CRYPTO]: 'settings.buyCrypto.simplexTitle',
};

/**
 * Returns what a banner offers, in the user's language: screen readers read it out, and it is drawn on banners without a
 * picture of their own. The CMS's `name` is an id in English for banners that open a screen of the wallet.
 */
export function bannerName({ name }: Banner) {
  const key = NAMES[name];
  return key ? t(key) : name;
}
