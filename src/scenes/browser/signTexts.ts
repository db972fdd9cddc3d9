import type { english } from '@browser/src/base/english';
import { t } from '@/i18n/translator';

/** The browser's own tree, so that the compiler misses what is missing. No permission is as short as seconds. */
type Translated<Tree> = {
  readonly [Name in Exclude<keyof Tree, 'seconds'>]: Tree[Name] extends string ? string : Translated<Tree[Name]>;
};

/** What the card says that asks before a page's request is signed, in the wallet's language. */
export const signTexts = (): Translated<typeof english.sign> => ({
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
