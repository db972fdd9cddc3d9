/** The splash screen, which covers the display until the app has drawn its first screen. */
export { hide as hideSplash, preventAutoHideAsync as keepSplash } from 'expo-splash-screen';

/**
 * In a browser, sets by name which screen the next start shows until the app is loaded; an empty name means the logo.
 * Phones always show the logo.
 */
export const rememberSplash = (_name: string) => {};
