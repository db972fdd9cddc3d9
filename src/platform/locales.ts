/** The user's languages. */
import { getLocales } from 'expo-localization';

/** BCP 47 tags such as "pt-BR", the preferred one first. */
export const preferredLocales = (): string[] => getLocales().map(({ languageTag }) => languageTag);

/** In which the texts are. A browser reads them out in that language, a phone in its own. */
export const tellLanguage = (_locale: string) => {};
