/** The splash screen, which is visible until the app has drawn its first screen. */
export { hide as hideSplash, preventAutoHideAsync as keepSplash } from 'expo-splash-screen';

/**
 * Does nothing on phones, whose splash screen is always the logo. In a browser, sets the name of the screen that the
 * next start shows until the app is loaded. With an empty name, the next start shows the logo.
 */
export const rememberSplash = (_name: string) => {};
