/** A picture of the app's own, or one from an address, which is kept on the device. It is decoration to a screen reader. */
import { Image } from 'expo-image';
import type { ImageStyle, StyleProp } from 'react-native';

export type PictureSource = number | string | { uri?: string } | null;

export interface PictureProps {
  source?: PictureSource;
  /** How it fills its box when their shapes differ. */
  contentFit?: 'cover' | 'contain';
  /** It could not be loaded. */
  onError?: () => void;
  /** Tells its size. */
  style?: StyleProp<ImageStyle>;
  testID?: string;
}

export const Picture = (props: PictureProps) => <Image {...props} />;

/** Fetches a picture into the device's store; false when it doesn't come. */
export const loadPicture = (address: string): Promise<boolean> => Image.prefetch(address).catch(() => false);
