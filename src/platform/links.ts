/** Links out of the wallet and into it. */
import { clearInitialURL, getLinkingURL } from 'expo-linking';
import { Linking } from 'react-native';
import { assertOutsideLink, ownLink } from './linkRules';

/** Hands a link to the phone, which opens its browser, mail program or store. */
export async function openLink(url: string): Promise<void> {
  assertOutsideLink(url);
  await Linking.openURL(url);
}

/** Where the phone lets its user allow what the wallet was refused. A browser shows that beside the address. */
export const openPhoneSettings: (() => Promise<void>) | undefined = () => Linking.openSettings();

let startedBy: string | null | undefined;

/**
 * The link on the wallet's own domain that started it, the same at every call. A restart by the wallet itself does not
 * count as started by that link again.
 */
export async function getInitialLink(): Promise<string | null> {
  if (startedBy === undefined) {
    startedBy = ownLink(getLinkingURL());
    clearInitialURL();
  }
  return startedBy;
}

/**
 * Links on the wallet's own domain that are opened while it runs, also one that was opened before there was a listener:
 * behind the first lock. Answers the function that ends the subscription.
 */
export function onLink(listener: (url: string) => void): () => void {
  const hear = (url: string | null) => {
    clearInitialURL();
    const link = ownLink(url);
    if (link) listener(link);
  };
  const subscription = Linking.addEventListener('url', ({ url }) => hear(url));
  hear(getLinkingURL());
  return () => subscription.remove();
}
