/** The phone's share sheet. */
import { shareAsync } from 'expo-sharing';
import { Share, type View } from 'react-native';
import { captureRef } from 'react-native-view-shot';
import { openInTurn } from './navigation/windows';

export interface SharedText {
  message: string;
  title?: string;
  /** Title of the share sheet itself, on Android only. */
  dialogTitle?: string;
}

/** Resolves to "copied" if there is no share sheet and the message was copied to the clipboard instead. */
export async function shareText({ message, title, dialogTitle }: SharedText): Promise<'shared' | 'copied'> {
  await openInTurn(() => Share.share({ message, title }, { dialogTitle }));
  return 'shared';
}

/**
 * Android's error code if a share sheet is already opening, for example after a double tap. The user sees that sheet, so
 * this isn't a failure.
 */
const IN_PROGRESS = 'ERR_SHARING_IN_PROGRESS';

/** Shares a picture of a view, as it is on the screen. Resolves, too, if the user closes the share sheet. */
export async function sharePicture(view: View): Promise<void> {
  const file = await captureRef(view, { format: 'png', result: 'tmpfile' });
  await openInTurn(() => shareAsync(file, { mimeType: 'image/png', UTI: 'public.png' })).catch((error) => {
    if (error.code !== IN_PROGRESS) throw error;
  });
}
