import { Translator } from '@/i18n/translator';

/** What the page calls its picture of the lock. It has none in other languages than English. */
export const lockSplash = (theme: string) => `lock-${theme}-${Translator.locale}`;
