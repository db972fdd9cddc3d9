/** Changes the theme, the language and the currency. A new theme or language is complete only after a restart. */
import { setTheme } from '@ui/theme';
import { inTime } from '@wallet-sdk/inTime';
import { THEMES } from '@/config/constants';
import { CURRENCIES } from '@/config/currencies';
import { logError } from '@/config/logging';
import { TRANSLATIONS_STORAGE } from '@/config/storageKeys';
import { Translator, t } from '@/i18n/translator';
import { showActionSheet, showAlert } from '@/platform/dialogs';
import { restartApp } from '@/platform/restart';
import { ApiClient } from '@/services/api/ApiClient';
import { dolarToCurrency } from '@/services/api/prices';
import { CmsClient } from '@/services/cms/CmsClient';
import { updateLastSyncExecution } from '@/store/slices/accounts';
import { setCurrency } from '@/store/slices/globals';
import { loadPortfolio, resetPortfolioTimer } from '@/store/slices/portfolio';
import { resetPriceTimer } from '@/store/slices/price';
import type { TranslationsState } from '@/store/slices/translations';
import type { AppDispatch } from '@/store/thunk';
import { inStartTime } from '@/utils/time';
import { openAccountsStore } from '@/wallet/accountsStore';
import { keyValueStorage } from '@/wallet/keyValueStorage';
import { statusStore } from '@/wallet/status/statusStore';

/** How long the user waits, at most, until a chosen currency has been checked. In milliseconds. */
const CURRENCY_CHECK_TIMEOUT = 2_000;

/** Shows an action sheet with these options. Resolves with the chosen option, or with null if the user cancels. */
async function choose<Option>(
  title: string,
  options: readonly Option[],
  textOf: (option: Option) => string,
  isCurrent: (option: Option) => boolean,
) {
  const index = await showActionSheet({
    title,
    options: [t('settings.cancel'), ...options.map(textOf)],
    cancelIndex: 0,
    selectedIndex: options.findIndex(isCurrent) + 1 || undefined,
  });
  return index > 0 ? (options[index - 1] ?? null) : null;
}

/** Shows an alert that the user can only close with its OK button. */
const showMessage = (title: string, message: string, onPress?: () => void) =>
  showAlert({ title, message, buttons: [{ text: t('settings.ok'), onPress }] });

export async function chooseTheme(light: boolean) {
  await statusStore.toggleTheme(light);
  setTheme(light ? THEMES.light : THEMES.dark);
  showMessage(t('settings.theme.successTitle'), t('settings.theme.manualRestartDescription'), restartApp);
}

/**
 * Fetches and stores the texts of a language, so that the next start finds them. Resolves with false if they couldn't
 * be fetched.
 */
async function prepareTexts(language: string): Promise<boolean> {
  if (language === Translator.defaultLocale) return true;
  const texts = await inStartTime(CmsClient.fetchAllTranslations(language));
  if (texts) await keyValueStorage.setJSON(TRANSLATIONS_STORAGE, { [language]: texts });
  return Boolean(texts);
}

/**
 * Lets the user choose a language. The first entry of the list isn't a language but a text for the "Cancel" button.
 * That text may be in another language than the wallet, so it is skipped, and the action sheet uses its own.
 */
export async function chooseLanguage([, ...languages]: TranslationsState['languages']) {
  const chosen = await choose(
    t('settings.language.choose'),
    languages,
    ({ value = '' }) => value,
    ({ key }) => key === Translator.locale,
  );
  if (!chosen?.key) return;
  try {
    // Without stored texts, the next start would show English and forget the chosen language.
    if (!(await prepareTexts(chosen.key)))
      return showMessage(t('balance.swiper.tokensErrorTitle'), t('error.notUpdated'));
    statusStore.language = chosen.key;
  } catch (error) {
    logError('cv_change_language_error', error);
    return showMessage(t('balance.swiper.tokensErrorTitle'), t('settings.language.error'));
  }
  const title = t('settings.language.successTitle', { language: chosen.value });
  showMessage(title, t('settings.language.manualRestartDescription'), restartApp);
}

/**
 * Returns whether amounts can be shown in this currency now. The amounts on the home screen and those of an account
 * come from two servers, and both must respond.
 */
async function canShowAmountsIn(currency: string) {
  const assets = openAccountsStore().allPortfolioAssets().records;
  const figures = Promise.all([ApiClient.fetchPortfolio(assets, currency), dolarToCurrency(currency)]);
  return Boolean(await inTime(figures, CURRENCY_CHECK_TIMEOUT).catch(() => null));
}

export async function chooseCurrency(dispatch: AppDispatch, current: string) {
  const currency = await choose(
    t('settings.currency.choose'),
    CURRENCIES,
    (code) => code,
    (code) => code === current,
  );
  if (!currency) return;
  const message = t((await canShowAmountsIn(currency)) ? 'settings.currency.description' : 'settings.currency.later');
  showMessage(t('settings.currency.successTitle', { currency }), message, () => {
    dispatch(setCurrency(currency));
    dispatch(loadPortfolio());
    // Prices and balances are normally refreshed once a minute at most. These calls make the next refresh start
    // immediately.
    dispatch(resetPriceTimer());
    dispatch(updateLastSyncExecution());
    dispatch(resetPortfolioTimer());
  });
}
