/** What stands on the display until the app has drawn something. */
export { hide as hideSplash, preventAutoHideAsync as keepSplash } from 'expo-splash-screen';

/** What a browser begins with at the next start, by name; without one it shows the logo, as phones do. */
export const rememberSplash = (_name: string) => {};
