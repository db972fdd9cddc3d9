/**
 * Copies a mnemonic or private key to the clipboard, and removes it after 30 seconds. This also works if the app is in
 * the background or was closed meanwhile.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { logError } from '@/config/logging';
import { COPIED_SECRET } from '@/config/storageKeys';
import { onAppStateChange } from '@/platform/appState';
import { readClipboardUnasked, writeClipboard, writeSecretToClipboard } from '@/platform/clipboard';
import { showToast } from '@/platform/toast';
import { keyValueStorage } from '@/wallet/keyValueStorage';

const LIFETIME = 30_000;

interface Copied {
  /** Time at which the secret has to be removed, in milliseconds since 1970. */
  until: number;
  /** Short hash of the secret. Identifies the secret in the clipboard without revealing it. */
  trace: string;
}

const traceOf = (text: string) => bytesToHex(sha256(utf8ToBytes(text))).slice(0, 8);
const report = (error: unknown) => logError('cv_copy_seed_oncopy_error', error);

export async function copySecret(secret: string, message: string) {
  try {
    // The note about the secret is saved before the secret is copied. If the app is closed right after copying, the
    // next start finds the note and removes the secret.
    const copied: Copied = { until: Date.now() + LIFETIME, trace: traceOf(secret) };
    await keyValueStorage.setJSON(COPIED_SECRET, copied).catch(report);
    const isRemovedBySystem = await writeSecretToClipboard(secret, LIFETIME);
    if (isRemovedBySystem) await keyValueStorage.clean(COPIED_SECRET);
    else setTimeout(() => wipe(copied), LIFETIME);
    showToast(message, { position: 'bottom' });
  } catch (error) {
    report(error);
  }
}

/**
 * Removes a secret that was left in the clipboard, now and whenever the user returns to the app. The timer of
 * `copySecret` isn't enough: phones stop timers in the background, and closing the app ends them.
 */
export async function wipeForgottenSecrets() {
  onAppStateChange((state) => {
    if (state === 'active') void wipeForgotten();
  });
  await wipeForgotten();
}

const readNote = () => keyValueStorage.json<Copied>(COPIED_SECRET);

async function wipeForgotten() {
  const now = Date.now();
  const copied = await readNote().catch(report);
  if (!copied) return;
  const rest = copied.until - now;
  // If more than the full lifetime is left, the clock was set back, so the secret is removed at once.
  if (rest > LIFETIME || rest <= 0) await wipe(copied);
  else setTimeout(() => wipe(copied), rest);
}

/**
 * Clears the clipboard if it still contains the secret, or if the app isn't allowed to read the clipboard. Anything
 * else copied since then is kept.
 */
async function wipe({ until, trace }: Copied) {
  try {
    const text = await readClipboardUnasked();
    if (text === null || traceOf(text) === trace) await writeClipboard('');
    // Another secret may have been copied in the meantime. The note about that secret must stay, so that the other
    // secret gets removed, too.
    if ((await readNote())?.until === until) await keyValueStorage.clean(COPIED_SECRET);
  } catch (error) {
    report(error);
  }
}
