/**
 * Reads the browser's languages and sets the page's `lang` attribute.
 */
export const preferredLocales = (): string[] => [...navigator.languages];

export function setTextLanguage(locale: string) {
  document.documentElement.lang = locale;
}
