import type { View } from 'react-native';
import { writeClipboard } from './clipboard';
import type { SharedText } from './share';

/** Names of errors that aren't failures: the user has closed the share sheet, or a share sheet is already open. */
const HARMLESS = ['AbortError', 'InvalidStateError'];

/** Opens the browser's share sheet. Also resolves if the user closes it without sharing. */
async function openSheet(data: ShareData) {
  try {
    await navigator.share(data);
  } catch (error) {
    if (!(error instanceof DOMException && HARMLESS.includes(error.name))) throw error;
  }
}

export async function shareText({ message, title }: SharedText): Promise<'shared' | 'copied'> {
  if (!('share' in navigator)) {
    await writeClipboard(message);
    return 'copied';
  }
  await openSheet({ text: message, title });
  return 'shared';
}

/** Shares a picture of a view. If the browser can't share files, downloads the picture instead. */
export async function sharePicture(view: View): Promise<void> {
  const { domToBlob } = await import('modern-screenshot');
  // In a browser, a React Native view is an HTML element.
  const picture = await domToBlob(view as unknown as HTMLElement, { scale: 2 });
  const file = new File([picture], 'pelora.png', { type: 'image/png' });
  if (navigator.canShare?.({ files: [file] })) return openSheet({ files: [file] });
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  link.click();
  URL.revokeObjectURL(link.href);
}
