import { Translator } from '@/i18n/translator';

/**
 * Name of the splash screen that shows the lock. The built page only contains the lock in English: in other languages,
 * no splash screen has the returned name, so none is shown.
 */
export const lockSplash = (theme: string) => `lock-${theme}-${Translator.locale}`;
