import { logError } from '@/config/logging';
import { writeClipboard } from '@/platform/clipboard';
import { showToast } from '@/platform/toast';

const WIPE_DELAY = 30_000;

/** Puts words or a key on the clipboard for a short time, also when the screen is left meanwhile. */
export async function copySecret(secret: string, message: string) {
  try {
    await writeClipboard(secret);
    showToast(message, { position: 'bottom' });
    setTimeout(() => {
      writeClipboard('').catch((error) => logError('cv_copy_seed_oncopy_error', error));
    }, WIPE_DELAY);
  } catch (error) {
    logError('cv_copy_seed_oncopy_error', error);
  }
}
