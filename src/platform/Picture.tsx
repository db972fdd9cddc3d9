/**
 * Draws a picture that is part of the app, or one from a URL, which is then cached on the device. Screen readers skip
 * pictures.
 */
import { Image } from 'expo-image';
import type { ImageStyle, StyleProp } from 'react-native';

export type PictureSource = number | string | { uri?: string } | null;

export interface PictureProps {
  source?: PictureSource;
  /** How the picture fills its box if their proportions differ: `cover` crops the picture, `contain` leaves margins. */
  contentFit?: 'cover' | 'contain';
  /** Called if the picture can't be loaded. */
  onError?: () => void;
  /** Must contain the picture's size. */
  style?: StyleProp<ImageStyle>;
  testID?: string;
}

export const Picture = (props: PictureProps) => <Image {...props} />;

/** Downloads a picture into the device's cache. Resolves to false if the download fails. */
export const loadPicture = (url: string): Promise<boolean> => Image.prefetch(url).catch(() => false);
