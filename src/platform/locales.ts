/** The languages that the user has set on the device. */
import { getLocales } from 'expo-localization';

/** BCP 47 language tags such as "pt-BR", with the preferred language first. */
export const preferredLocales = (): string[] => getLocales().map(({ languageTag }) => languageTag);

/**
 * Does nothing on phones. In a browser, sets the page's language, so that screen readers pronounce the wallet's texts
 * correctly. The screen readers of phones always use the phone's own language.
 */
export const setTextLanguage = (_locale: string) => {};
