export const preferredLocales = (): string[] => [...navigator.languages];

export function tellLanguage(locale: string) {
  document.documentElement.lang = locale;
}
