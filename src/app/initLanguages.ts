/** Chooses the language at start and loads its texts: from the CMS, else as they were stored, else English. */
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
/** The first screen is drawn before newer texts are asked for. */
const QUIET_TIME = 200;

function settleOn(locale: string) {
  Translator.locale = locale;
  setTimeLanguage(locale);
  setTextLanguage(locale);
  statusStore.language = locale;
}

const use = (locale: string, texts: unknown) => {
  Translator.translations = { [ENGLISH]: EnglishTranslations, [locale]: onlyTexts(texts, EnglishTranslations) };
};

/** Answers whether the CMS has texts in the language. They serve for what is drawn from now on, and at later starts. */
async function refresh(locale: string): Promise<boolean> {
  const fetched = await CmsClient.fetchAllTranslations(locale);
  if (!fetched) return false;
  use(locale, fetched);
  await keyValueStorage.setJSON(TRANSLATIONS_STORAGE, { [locale]: fetched });
  return true;
}

/** Only a language of which nothing is known yet keeps the first screen waiting. */
async function loadCatalogues(deviceLocale?: string) {
  const stored = await keyValueStorage.json<Record<string, unknown>>(TRANSLATIONS_STORAGE);
  settleOn(statusStore.language || deviceLocale?.toLowerCase() || ENGLISH);
  const { locale } = Translator;
  const known = stored?.[locale] ?? (locale === ENGLISH ? EnglishTranslations : null);
  if (known) {
    use(locale, known);
    setTimeout(() => refresh(locale).catch((error) => logError('pe_init-languages', error)), QUIET_TIME);
  } else if (!(await inStartTime(refresh(locale)))) {
    settleOn(ENGLISH);
  }
}

/** Calls `onReady` once, whatever fails. */
export async function initLanguages(deviceLocale: string | undefined, onReady: () => void) {
  try {
    await loadCatalogues(deviceLocale);
  } catch (error) {
    logError('pe_init-languages', error);
  }
  onReady();
}
