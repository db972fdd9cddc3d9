/**
 * Calculates the height of the tabs on the balance screen. The tabs don't scroll themselves: the whole screen scrolls,
 * so each tab must be as high as its content.
 */
import { ACCOUNT_TYPE } from '@wallet-sdk/coins';
import { SWIPER_TABS_IDS } from '@/config/constants';

export const BALANCE_SWIPER = {
  TOKEN_ITEM_HEIGHT: 80,
  /**
   * Height of everything above the tabs, in pixels. `READ_ONLY_SIZE` is smaller, because watch-only accounts have no
   * row of buttons such as "Send".
   */
  READ_ONLY_SIZE: 380,
  NORMAL_SIZE: 500,
} as const;

const PRICE_HEIGHT = 500;
/** Height of the picture that is shown if the account has no tokens. */
const EMPTY_HEIGHT = 250;

/** Returns the height of a tab in pixels, or "auto" if the tab is as high as its content. */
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
