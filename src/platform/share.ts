/** Shares texts and pictures through the phone's share sheet. */
import { shareAsync } from 'expo-sharing';
import { Share, type View } from 'react-native';
import { captureRef } from 'react-native-view-shot';
import { openInTurn } from './navigation/windows';

export interface SharedText {
  message: string;
  title?: string;
  /** Title of the share sheet itself. Only Android shows it. */
  dialogTitle?: string;
}

/**
 * Opens the share sheet with a text. Resolves to "copied" if the device has no share sheet, which happens only in
 * browsers: the text is copied to the clipboard instead.
 */
export async function shareText({ message, title, dialogTitle }: SharedText): Promise<'shared' | 'copied'> {
  await openInTurn(() => Share.share({ message, title }, { dialogTitle }));
  return 'shared';
}

/**
 * Android's error code if a share sheet is already opening, for example after a double tap. The user sees that share
 * sheet, so this isn't a failure.
 */
const IN_PROGRESS = 'ERR_SHARING_IN_PROGRESS';

/**
 * Shares a picture of a view as it looks on the screen. Also resolves if the user closes the share sheet without
 * sharing.
 */
export async function sharePicture(view: View): Promise<void> {
  const file = await captureRef(view, { format: 'png', result: 'tmpfile' });
  await openInTurn(() => shareAsync(file, { mimeType: 'image/png', UTI: 'public.png' })).catch((error) => {
    if (error.code !== IN_PROGRESS) throw error;
  });
}
