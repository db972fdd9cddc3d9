/** Opens links in other apps, and receives the links that other apps open in the wallet. */
import { clearInitialURL, getLinkingURL } from 'expo-linking';
import { Linking } from 'react-native';
import { assertOutsideLink, ownLink } from './linkRules';

/** Opens a link in the phone's browser, mail app or app store. */
export async function openLink(url: string): Promise<void> {
  assertOutsideLink(url);
  await Linking.openURL(url);
}

/**
 * Opens the phone's settings, where the user can grant permissions that were denied. Undefined in a browser, which has
 * these settings next to the address bar.
 */
export const openPhoneSettings: (() => Promise<void>) | undefined = () => Linking.openSettings();

let startedBy: string | null | undefined;

/**
 * Returns the link with which the wallet was started, or null if it wasn't started by a link to its own domain. Every
 * call returns the same value. The phone then forgets the link, so that it isn't opened again after the wallet has
 * restarted itself.
 */
export async function getInitialLink(): Promise<string | null> {
  if (startedBy === undefined) {
    startedBy = ownLink(getLinkingURL());
    clearInitialURL();
  }
  return startedBy;
}

/**
 * Calls the listener with each link to the wallet's own domain that is opened while the wallet is running. If a link
 * was opened before the listener was added, for example while the wallet was locked, calls the listener with it
 * immediately. Returns a function that removes the listener.
 */
export function onLink(listener: (url: string) => void): () => void {
  const report = (url: string | null) => {
    clearInitialURL();
    const link = ownLink(url);
    if (link) listener(link);
  };
  const subscription = Linking.addEventListener('url', ({ url }) => report(url));
  report(getLinkingURL());
  return () => subscription.remove();
}
