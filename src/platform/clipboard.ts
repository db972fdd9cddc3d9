/** The clipboard's text. */
import { requireOptionalNativeModule } from 'expo';
import {
  addClipboardListener,
  getStringAsync,
  hasUrlAsync,
  removeClipboardListener,
  setStringAsync,
} from 'expo-clipboard';
import { deviceOS } from './device';

/** Of our own: see `native/`. */
interface SecretClipboard {
  copy(secret: string, seconds: number): Promise<void>;
}

/** Empty when the clipboard holds no text. */
export const readClipboard = (): Promise<string> => getStringAsync();

/** The same where nobody is asked for it, else null: an iPhone asks its user whenever an app reads the clipboard. */
export const readClipboardUnasked = async (): Promise<string | null> => (deviceOS === 'ios' ? null : getStringAsync());

export async function writeClipboard(text: string): Promise<void> {
  await setStringAsync(text);
}

/** Answers whether the system itself wipes it after these milliseconds. */
export async function writeSecretToClipboard(secret: string, lifetime: number): Promise<boolean> {
  const own = requireOptionalNativeModule<SecretClipboard>('SecretClipboard');
  await (own ? own.copy(secret, lifetime / 1000) : setStringAsync(secret));
  return own !== null && deviceOS === 'ios';
}

/** Nobody is asked either when an app asks what kind of thing is there. */
const look = async () => (deviceOS !== 'ios' ? getStringAsync() : (await hasUrlAsync()) ? null : '');

/**
 * Reports the text now and whenever it changes, as far as that may be read unasked: null stands for a link that isn't to
 * be read before its user wants it. Answers the function that ends it.
 */
export function onClipboardChange(listener: (text: string | null) => void): () => void {
  const report = () => {
    look().then(listener, () => {});
  };
  report();
  const subscription = addClipboardListener(report);
  return () => removeClipboardListener(subscription);
}
