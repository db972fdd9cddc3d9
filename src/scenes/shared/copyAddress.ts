import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { writeClipboard } from '@/platform/clipboard';
import { showToast } from '@/platform/toast';

/**
 * Copies an address, and then shows `message`. Shows an error message if the copy fails, because the clipboard may
 * still contain another address, which the user would paste instead.
 */
export async function copyAddress(address: string, message: string, options?: { duration: number }) {
  try {
    await writeClipboard(address);
    showToast(message, options);
  } catch (error) {
    logError('cv_copy_address_error', error);
    showToast(t('error.clipboardCopied'));
  }
}
