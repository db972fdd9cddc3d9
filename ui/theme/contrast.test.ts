/*
 * Checks in each theme that texts, icons and shapes stand out from their backgrounds. Two tables
 * pair a background with the colours drawn on it, either as palette paths or as literal colours.
 * `tooFaint` resolves both sides of a pair, compares their luminance and returns a description of
 * the pairs below a minimum contrast. The test expects empty lists, so a failure names the faint
 * pairs with their contrast. The theme must be set before `tooFaint` runs, because it reads the
 * current theme when it is called.
 */
import { expect, test } from 'vitest';
import { THEMES } from '@/config/constants';
import { type Color, Colors, getTheme, setTheme } from '.';

/** Colours of texts and icons, by the background that they are drawn on. */
const TEXTS: [background: Color, texts: Color[]][] = [
  [
    'common.background',
    [
      'common.text',
      'common.icon',
      'common.quietText',
      'common.successText',
      'common.warningText',
      'common.errorText',
      'balance.balanceNavigation.textColor',
      'balance.dropTrigger.selectCoin',
      'balance.price.labels',
      'balance.seeAllTransactions.buttonText',
      'balance.tokenInfo.texts',
      'balance.transactionList.title',
      'balance.chart.labels',
      'browser.home.sectionText',
      'browser.listModal.description',
      'browser.header.explore',
      'buyCrypto.order.addressRow',
      'buyCrypto.quoteOrder.text',
      'buyCrypto.rightButton',
      'components.buttonSelector.unselectedText',
      'components.distribution.currencyBalance',
      'components.selectToken.name',
      'components.tokenItem.badgeLabel',
      'components.tokenItem.currencyBalance',
      'components.tokenItem.displayName',
      'feed.secondaryText',
      'home.body.inputIcon',
      'receive.description.inputPlaceholder',
      'receive.requestDetail.address',
      'selectAccount.unselectedTokenAbbr',
      'send.accountsSearch.contactItem.text',
      'send.amount',
      'send.rightButton',
      'send.stepOne.text',
      'swap.alertTextColor',
      'swap.notSelectedTextColor',
      'transactionDetails.sectionTitle',
    ],
  ],
  ['common.secondaryBackground', ['components.gradientTiles.text', 'components.gradientTiles.icon']],
  ['balance.card.container', ['common.text', 'balance.card.address', 'balance.card.cardInfoTitle']],
  ['balance.tokenInfo.cardBg', ['balance.tokenInfo.rateCardTitle', 'balance.tokenInfo.texts']],
  ['balance.tokenInfo.webButtons', [Colors.white]],
  ['balance.tooltip.container', ['common.text', 'balance.tooltip.title']],
  ['browser.contextMenu.background', ['browser.contextMenu.icon', 'browser.contextMenu.text']],
  ['browser.footer.background', ['browser.footer.icon']],
  ['browser.input.background', ['browser.input.placeholderTextColor', 'browser.text']],
  ['browser.sign.card.background', ['browser.sign.title']],
  ['browser.sign.listItem.background', ['browser.sign.listItem.title', 'browser.sign.listItem.value']],
  ['components.actions.container', ['components.actions.title']],
  ['components.addressBook.addressCard.cardSelectedBg', ['components.addressBook.addressCard.accountInfo']],
  [
    'components.explainFee.container',
    ['common.text', 'common.quietText', 'common.successText', 'common.warningText', 'common.errorText'],
  ],
  ['components.itemWrapper.background', ['components.itemWrapper.labelColor', 'components.itemWrapper.textColor']],
  ['components.selectorTile.darkBg', ['components.selectorTile.icon', 'components.selectorTile.text']],
  ['feed.defaultImgBg', ['feed.defaultIcon']],
  ['feed.tokenBg', ['common.text']],
  ['referral.copyBackground', ['referral.text']],
  ['selectAccount.selectCoinList.background', ['selectAccount.selectCoinList.iconColor']],
  ['swap.vipTierBackground', ['swap.vipTierReduceFeesText', 'swap.vipTierSecondaryText', 'swap.vipTierCloseButton']],
  ['votes.background', ['votes.text']],
  [Colors.limeGreen, ['balance.transactionList.badgeStatusIcon']],
  [Colors.brightOrange, ['balance.transactionList.badgeStatusIcon']],
  [Colors.brightRed, ['balance.transactionList.badgeStatusIcon']],
  ['#ff8008', ['swap.goldGradientText']],
];

/**
 * Colours of shapes, and of texts in brand colours that the design prescribes, by background. For these, a contrast of
 * 3 : 1 is enough.
 */
const LOW_CONTRAST: [background: Color, shapes: Color[]][] = [
  [
    'common.background',
    [
      'common.secondaryText',
      'common.infoBallon',
      'common.borderColor',
      'balance.chart.line',
      'balance.swiper.iconDisabled',
      'balance.tokenInfo.starColor',
      'components.pinModal.icon',
    ],
  ],
  ['components.explainFee.container', ['components.explainFee.text', 'components.review.stars']],
];

/** Relative luminance of a colour, from 0 (black) to 1 (white). */
function luminance(color: string) {
  // Doubles the digits of a short colour, so "#fff" becomes "#ffffff", because the code below
  // reads two digits per channel. A value that isn't hexadecimal, such as "transparent", ends up
  // as NaN.
  const hex = color.length === 4 ? color.replace(/[^#]/g, '$&$&') : color;
  const [red, green, blue] = [1, 3, 5].map((start) => {
    const value = Number.parseInt(hex.slice(start, start + 2), 16) / 255;
    // Turns the stored sRGB value into linear light, since stored values aren't proportional to
    // brightness: 128 / 255 = 0.502 becomes about 0.216. Very dark values use the straight part of
    // the curve.
    return value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
  }) as [number, number, number];
  // Green counts most because the eye is most sensitive to it. The weights add up to 1, so white
  // gives 1.
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

function tooFaint(pairs: typeof TEXTS, minContrast: number) {
  const { getColor } = getTheme();
  // The cast only satisfies the type of `getColor`. At run time the real path is looked up.
  const resolve = (color: Color) => luminance(color.startsWith('#') ? color : getColor(color as 'common.text'));
  return pairs.flatMap(([background, colors]) =>
    colors.flatMap((color) => {
      // Sorted by luminance, so the contrast is at least 1 whether the text is lighter than its
      // background or darker.
      const [darker, lighter] = [resolve(background), resolve(color)].sort((a, b) => a - b) as [number, number];
      // Ranges from 1 for equal colours to 1.05 / 0.05 = 21 for white on black. The added 0.05
      // also prevents a division by zero for black.
      const contrast = (lighter + 0.05) / (darker + 0.05);
      // An empty array vanishes in `flatMap`, so only failing pairs remain. NaN fails the
      // comparison too and is therefore reported. Rounding affects only the message: 4.496 fails
      // although it is printed as 4.50.
      return contrast >= minContrast ? [] : [`${color} on ${background}: ${contrast.toFixed(2)}`];
    }),
  );
}

test.for(Object.values(THEMES))('texts and icons have enough contrast in the %s theme', (theme) => {
  setTheme(theme);
  // The usual minimum for normal text in the WCAG guidelines, level AA.
  expect(tooFaint(TEXTS, 4.5)).toEqual([]);
  expect(tooFaint(LOW_CONTRAST, 3)).toEqual([]);
});
