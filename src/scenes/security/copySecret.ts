/** Words and keys on the clipboard: for a short time, also when the wallet is left or ends meanwhile. */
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
  /** Milliseconds. */
  until: number;
  /** Knows the copied text again, and tells nobody what it is. */
  trace: string;
}

const traceOf = (text: string) => bytesToHex(sha256(utf8ToBytes(text))).slice(0, 8);
const report = (error: unknown) => logError('cv_copy_seed_oncopy_error', error);

export async function copySecret(secret: string, message: string) {
  try {
    // Before it is there: the wallet may end at any moment.
    const copied: Copied = { until: Date.now() + LIFETIME, trace: traceOf(secret) };
    await keyValueStorage.setJSON(COPIED_SECRET, copied).catch(report);
    const goesByItself = await writeSecretToClipboard(secret, LIFETIME);
    if (goesByItself) await keyValueStorage.clean(COPIED_SECRET);
    else setTimeout(() => wipe(copied), LIFETIME);
    showToast(message, { position: 'bottom' });
  } catch (error) {
    report(error);
  }
}

/**
 * What an earlier copy left, now and at each return of the user: phones stop timers while the wallet is away, and its end
 * ends them.
 */
export async function wipeForgottenSecrets() {
  onAppStateChange((state) => {
    if (state === 'active') wipeForgotten();
  });
  await wipeForgotten();
}

const readNote = () => keyValueStorage.json<Copied>(COPIED_SECRET);

async function wipeForgotten() {
  const now = Date.now();
  const copied = await readNote();
  if (!copied) return;
  const rest = copied.until - now;
  // More than there ever was: the clock was set back.
  if (rest > LIFETIME || rest <= 0) await wipe(copied);
  else setTimeout(() => wipe(copied), rest);
}

/** Unless something else was copied since. */
async function wipe({ until, trace }: Copied) {
  try {
    const text = await readClipboardUnasked();
    if (text === null || traceOf(text) === trace) await writeClipboard('');
    // The next one may be there by now.
    if ((await readNote())?.until === until) await keyValueStorage.clean(COPIED_SECRET);
  } catch (error) {
    report(error);
  }
}
