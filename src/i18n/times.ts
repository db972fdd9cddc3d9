/** "In three days", and the names of months, in the wallet's language. */
import dayjs from 'dayjs';
import 'dayjs/locale/es';
import 'dayjs/locale/pt-br';

const LANGUAGES: Readonly<Record<string, string>> = { es: 'es', pt: 'pt-br' };

/** Languages that have no texts here either are told in English. */
export const sayTimesIn = (locale: string) => void dayjs.locale(LANGUAGES[locale.slice(0, 2)] ?? 'en');
