import type { View } from 'react-native';
import { writeClipboard } from './clipboard';
import type { SharedText } from './share';

/** The user closed the share sheet, or one is open already. */
const HARMLESS = ['AbortError', 'InvalidStateError'];

/** Opens the browser's share sheet. Closing the sheet without a choice isn't an error. */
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

/** Downloads the picture if the browser can't share files. */
export async function sharePicture(view: View): Promise<void> {
  const { domToBlob } = await import('modern-screenshot');
  // In a browser, a view is an HTML element.
  const picture = await domToBlob(view as unknown as HTMLElement, { scale: 2 });
  const file = new File([picture], 'pelora.png', { type: 'image/png' });
  if (navigator.canShare?.({ files: [file] })) return openSheet({ files: [file] });
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  link.click();
  URL.revokeObjectURL(link.href);
}
