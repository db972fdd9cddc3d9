export const preferredLocales = (): string[] => [...navigator.languages];
