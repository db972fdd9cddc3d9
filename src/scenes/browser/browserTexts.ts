import type { english } from '@browser/src/base/english';
import { t } from '@/i18n/translator';

/**
 * Has the same keys as the browser's English texts, so that the compiler reports missing translations. The unit
 * `seconds` is left out, because the browser never shows a time in seconds.
 */
type Translated<Tree> = {
  readonly [Name in Exclude<keyof Tree, 'seconds'>]: Tree[Name] extends string ? string : Translated<Tree[Name]>;
};

const buttonNames = (): Translated<typeof english.buttons> => ({
  back: t('review.reason.back'),
  forward: t('buttons.forward'),
  home: t('buttons.home'),
  addFavorite: t('buttons.addFavorite'),
  removeFavorite: t('buttons.removeFavorite'),
  reload: t('buttons.refresh'),
  more: t('buttons.more'),
  copy: t('settings.referral.copyLink'),
  share: t('receive.button.share'),
  close: t('review.submitReview.closeButton'),
  clear: t('votes.voteModal.clear'),
  edit: t('buttons.editUrl'),
});

/** Texts of the card that asks the user before a web page's request is signed. */
const signTexts = (): Translated<typeof english.sign> => ({
  title: t('contract.confirmationTitle'),
  error: { title: t('balance.swiper.tokensErrorTitle'), message: t('contract.notSigned') },
  details: {
    site: t('contract.siteLabel'),
    contract: t('contract.contractLabel'),
    contractMethod: t('contract.functionSelectorLabel'),
    amount: t('transactionDetail.amount'),
    unlimited: t('contract.unlimited'),
    highRisk: { highRisk: t('contract.highRisk'), message: t('contract.highRiskMessage') },
  },
  fees: {
    economy: t('send.feeSelector.options.economy'),
    regular: t('send.feeSelector.options.regular'),
    fast: t('contract.fast'),
  },
  buttons: { reject: t('contract.button.reject'), confirm: t('contract.button.confirm') },
  autosign: { title: t('contract.card.switchLabel'), message: t('contract.autoSign') },
  options: {
    title: t('contract.card.options.title'),
    time: { minutes: t('contract.minute'), hour: t('contract.hour'), day: t('contract.day') },
  },
  pin: { title: t('pin.enter') },
});

/**
 * The browser's texts in the wallet's language. The `browser` section of the CMS has no texts for the signing card and
 * the icon buttons, so these are added here.
 */
export const browserTexts = () => ({ ...t('browser'), buttons: buttonNames(), sign: signTexts() });
