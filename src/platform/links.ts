/** Opens links outside the wallet, and receives links that lead into it. */
import { clearInitialURL, getLinkingURL } from 'expo-linking';
import { Linking } from 'react-native';
import { assertOutsideLink, ownLink } from './linkRules';

/** Opens a link in the phone's browser, mail app or app store. */
export async function openLink(url: string): Promise<void> {
  assertOutsideLink(url);
  await Linking.openURL(url);
}

/**
 * Opens the phone's settings, where the user can allow what was refused to the wallet. Undefined in a browser, which
 * shows permissions beside the address.
 */
export const openPhoneSettings: (() => Promise<void>) | undefined = () => Linking.openSettings();

let startedBy: string | null | undefined;

/**
 * Returns the link on the wallet's own domain that started the wallet, or null. Every call returns the same. After the
 * wallet has restarted itself, the link no longer counts.
 */
export async function getInitialLink(): Promise<string | null> {
  if (startedBy === undefined) {
    startedBy = ownLink(getLinkingURL());
    clearInitialURL();
  }
  return startedBy;
}

/**
 * Calls the listener with links on the wallet's own domain that are opened while the wallet runs. This includes a link
 * that was opened before, while the wallet was still locked. Returns a function that removes the listener.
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
