/** The user's languages. */
import { getLocales } from 'expo-localization';

/** BCP 47 tags such as "pt-BR", the preferred one first. */
export const preferredLocales = (): string[] => getLocales().map(({ languageTag }) => languageTag);

/**
 * Sets the language of the wallet's texts, so that a browser's screen reader uses it. A phone's screen reader always
 * uses the phone's own language.
 */
export const setTextLanguage = (_locale: string) => {};
