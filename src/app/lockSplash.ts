import { Translator } from '@/i18n/translator';

/**
 * Returns the name of the static copy of the PIN screen that a browser shows until the app's script has loaded. The
 * page contains this copy only in English. For other languages, the returned name doesn't exist in the page, so no copy
 * is shown.
 */
export const lockSplash = (theme: string) => `lock-${theme}-${Translator.locale}`;
