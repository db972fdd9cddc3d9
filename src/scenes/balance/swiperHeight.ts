/** How high the tabs of the balance screen are: its own scrolling takes all of a tab along. */
import { ACCOUNT_TYPE } from '@wallet-sdk/coins';
import { SWIPER_TABS_IDS } from '@/config/constants';

export const BALANCE_SWIPER = {
  TOKEN_ITEM_HEIGHT: 80,
  /** What stands above the tabs, without and with the tiles of an account that can sign. */
  READ_ONLY_SIZE: 380,
  NORMAL_SIZE: 500,
} as const;

const PRICE_HEIGHT = 500;
/** Of the picture that stands for no tokens. */
const EMPTY_HEIGHT = 250;

/** "auto" is as high as the tab itself. */
export function getSwiperHeight(tabId: number, accountType: number | null, safeAreaHeight: number, tokenCount: number) {
  switch (tabId) {
    case SWIPER_TABS_IDS.TOKENS_TAB: {
      const { READ_ONLY_SIZE, NORMAL_SIZE, TOKEN_ITEM_HEIGHT } = BALANCE_SWIPER;
      const base = accountType === ACCOUNT_TYPE.READONLY ? READ_ONLY_SIZE : NORMAL_SIZE;
      const rows = tokenCount * TOKEN_ITEM_HEIGHT;
      const height = safeAreaHeight > base + rows ? safeAreaHeight - base : rows;
      return tokenCount === 0 && safeAreaHeight < base + 150 ? height + EMPTY_HEIGHT : height;
    }
    case SWIPER_TABS_IDS.PRICE_TAB:
      return PRICE_HEIGHT;
    default:
      return 'auto';
  }
}
