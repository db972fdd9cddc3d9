/** Language of relative times, such as "in three days", and of month names. */
import dayjs from 'dayjs';
import 'dayjs/locale/es';
import 'dayjs/locale/pt-br';

const LANGUAGES: Readonly<Record<string, string>> = { es: 'es', pt: 'pt-br' };

/**
 * Sets the language of relative times and month names. Falls back to English, like the wallet's texts, if the language
 * isn't supported.
 */
export const setTimeLanguage = (locale: string) => void dayjs.locale(LANGUAGES[locale.slice(0, 2)] ?? 'en');
