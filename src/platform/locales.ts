/** The user's languages. */
import { getLocales } from 'expo-localization';

/** BCP 47 tags such as "pt-BR", the preferred one first. */
export const preferredLocales = (): string[] => getLocales().map(({ languageTag }) => languageTag);

/**
 * In a browser, sets the language of the wallet's texts for screen readers. Does nothing on phones, whose screen
 * readers always use the phone's own language.
 */
export const setTextLanguage = (_locale: string) => {};
