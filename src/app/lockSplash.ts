import { Translator } from '@/i18n/translator';

/**
 * Returns the name of the splash screen that shows the lock. The built page contains this splash screen only in
 * English. If the app's language is another one, the name doesn't exist there, and the page shows no splash screen.
 */
export const lockSplash = (theme: string) => `lock-${theme}-${Translator.locale}`;
