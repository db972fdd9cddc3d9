/**
 * Sets the app's language at the start, and loads the texts in this language: the texts that were stored at an earlier
 * start, or else those of the CMS. If neither is available, the app is shown in English.
 */
import { logError } from '@/config/logging';
import { TRANSLATIONS_STORAGE } from '@/config/storageKeys';
import { onlyTexts } from '@/i18n/catalogue';
import { EnglishTranslations } from '@/i18n/english';
import { setTimeLanguage } from '@/i18n/times';
import { Translator } from '@/i18n/translator';
import { setTextLanguage } from '@/platform/locales';
import { CmsClient } from '@/services/cms/CmsClient';
import { inStartTime } from '@/utils/time';
import { keyValueStorage } from '@/wallet/keyValueStorage';
import { statusStore } from '@/wallet/status/statusStore';

const ENGLISH = 'en-us';
/** Delay before the CMS is asked for newer texts, in milliseconds, so that the first screen is drawn before that. */
const REFRESH_DELAY = 200;

function setLanguage(locale: string) {
  Translator.locale = locale;
  setTimeLanguage(locale);
  setTextLanguage(locale);
  statusStore.language = locale;
}

const setTexts = (locale: string, texts: unknown) => {
  Translator.translations = { [ENGLISH]: EnglishTranslations, [locale]: onlyTexts(texts, EnglishTranslations) };
};

/**
 * Fetches the texts of a language from the CMS. Resolves with false if the CMS has none. The new texts are used for
 * everything that is drawn from now on, and stored for later starts.
 */
async function refresh(locale: string): Promise<boolean> {
  const fetched = await CmsClient.fetchAllTranslations(locale);
  if (!fetched) return false;
  setTexts(locale, fetched);
  await keyValueStorage.setJSON(TRANSLATIONS_STORAGE, { [locale]: fetched });
  return true;
}

/**
 * Sets the language and loads its texts. The first screen only has to wait for the CMS if no texts in this language are
 * stored.
 */
async function loadCatalogues(deviceLocale?: string) {
  const stored = await keyValueStorage.json<Record<string, unknown>>(TRANSLATIONS_STORAGE);
  setLanguage(statusStore.language || deviceLocale?.toLowerCase() || ENGLISH);
  const { locale } = Translator;
  const known = stored?.[locale] ?? (locale === ENGLISH ? EnglishTranslations : null);
  if (known) {
    setTexts(locale, known);
    setTimeout(() => refresh(locale).catch((error) => logError('pe_init-languages', error)), REFRESH_DELAY);
  } else if (!(await inStartTime(refresh(locale)))) {
    setLanguage(ENGLISH);
  }
}

/** Calls `onReady` exactly once, even if the texts can't be loaded. */
export async function initLanguages(deviceLocale: string | undefined, onReady: () => void) {
  try {
    await loadCatalogues(deviceLocale);
  } catch (error) {
    logError('pe_init-languages', error);
  }
  onReady();
}
