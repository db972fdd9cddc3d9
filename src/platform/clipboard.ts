/** Reads and writes text in the clipboard. */
import { requireOptionalNativeModule } from 'expo';
import {
  addClipboardListener,
  getStringAsync,
  hasUrlAsync,
  removeClipboardListener,
  setStringAsync,
} from 'expo-clipboard';
import { deviceOS } from './device';

/** The interface of the native module in `native/`. */
interface SecretClipboard {
  copy(secret: string, seconds: number): Promise<void>;
}

/** Returns the clipboard's text, or an empty string if the clipboard contains no text. */
export const readClipboard = (): Promise<string> => getStringAsync();

/**
 * Returns the clipboard's text if that is possible without asking the user, otherwise null. Always null on iPhones,
 * which ask the user each time.
 */
export const readClipboardUnasked = async (): Promise<string | null> => (deviceOS === 'ios' ? null : getStringAsync());

export async function writeClipboard(text: string): Promise<void> {
  await setStringAsync(text);
}

/**
 * Copies a secret. Resolves to true if the system will delete the secret from the clipboard after `lifetime`
 * milliseconds. If false, the caller has to delete it.
 */
export async function writeSecretToClipboard(secret: string, lifetime: number): Promise<boolean> {
  const own = requireOptionalNativeModule<SecretClipboard>('SecretClipboard');
  await (own ? own.copy(secret, lifetime / 1000) : setStringAsync(secret));
  return own !== null && deviceOS === 'ios';
}

/**
 * Returns the clipboard's text. On iPhones, apps can't read the text without asking the user, but they can check
 * whether it is a URL. So on iPhones, this returns null for a URL and an empty string for anything else.
 */
const readOrDetect = async () => (deviceOS !== 'ios' ? getStringAsync() : (await hasUrlAsync()) ? null : '');

/**
 * Calls the listener with the clipboard's text, once at the beginning and after each change. Never asks the user for
 * permission. On iPhones, the listener receives null if the clipboard contains a URL, which may be read only at the
 * user's request, and otherwise an empty string. Returns a function that removes the listener.
 */
export function onClipboardChange(listener: (text: string | null) => void): () => void {
  const report = () => {
    readOrDetect().then(listener, () => {});
  };
  report();
  const subscription = addClipboardListener(report);
  return () => removeClipboardListener(subscription);
}
