/** Reads and writes the clipboard's text. */
import { requireOptionalNativeModule } from 'expo';
import {
  addClipboardListener,
  getStringAsync,
  hasUrlAsync,
  removeClipboardListener,
  setStringAsync,
} from 'expo-clipboard';
import { deviceOS } from './device';

/** A native module of this project: see `native/`. */
interface SecretClipboard {
  copy(secret: string, seconds: number): Promise<void>;
}

/** Resolves to an empty text if the clipboard holds no text. */
export const readClipboard = (): Promise<string> => getStringAsync();

/**
 * Returns the clipboard's text if the phone lets apps read it without asking the user, otherwise null. An iPhone asks
 * its user every time.
 */
export const readClipboardUnasked = async (): Promise<string | null> => (deviceOS === 'ios' ? null : getStringAsync());

export async function writeClipboard(text: string): Promise<void> {
  await setStringAsync(text);
}

/** Copies a secret. Resolves to true if the system itself wipes it after `lifetime` milliseconds. */
export async function writeSecretToClipboard(secret: string, lifetime: number): Promise<boolean> {
  const own = requireOptionalNativeModule<SecretClipboard>('SecretClipboard');
  await (own ? own.copy(secret, lifetime / 1000) : setStringAsync(secret));
  return own !== null && deviceOS === 'ios';
}

/**
 * Returns the clipboard's text. On an iPhone, returns null for a link and an empty text for anything else: only the
 * kind of content can be read there without asking the user.
 */
const readOrDetect = async () => (deviceOS !== 'ios' ? getStringAsync() : (await hasUrlAsync()) ? null : '');

/**
 * Calls the listener with the clipboard's text, at once and after each change, without asking the user. On an iPhone,
 * null means that there is a link, which may be read only when the user wants it. Returns a function that removes the
 * listener.
 */
export function onClipboardChange(listener: (text: string | null) => void): () => void {
  const report = () => {
    readOrDetect().then(listener, () => {});
  };
  report();
  const subscription = addClipboardListener(report);
  return () => removeClipboardListener(subscription);
}
