/** The language of relative times, such as "in three days", and of month names. */
import dayjs from 'dayjs';
import 'dayjs/locale/es';
import 'dayjs/locale/pt-br';

const LANGUAGES: Readonly<Record<string, string>> = { es: 'es', pt: 'pt-br' };

/** Sets the language. Languages that the wallet has no texts for get English times, too. */
export const setTimeLanguage = (locale: string) => void dayjs.locale(LANGUAGES[locale.slice(0, 2)] ?? 'en');
