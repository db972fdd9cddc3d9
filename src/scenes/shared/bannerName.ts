import { PORTFOLIO_SWIPER } from '@/config/constants';
import { type TextKey, t } from '@/i18n/translator';
import type { Banner } from '@/services/cms/records';

const NAMES: Readonly<Record<string, TextKey>> = {
  [PORTFOLIO_SWIPER.STAKING]: 'portfolio.stakingButtonPhrase',
  [PORTFOLIO_SWIPER.BUY_CRYPTO]: 'settings.buyCrypto.simplexTitle',
};

/**
 * Returns the title of a banner in the user's language. Screen readers read the title out, and a banner without a
 * picture shows it. For banners that open a screen of the wallet, `name` is only an English id from the CMS.
 */
export function bannerName({ name }: Banner) {
  const key = NAMES[name];
  return key ? t(key) : name;
}
