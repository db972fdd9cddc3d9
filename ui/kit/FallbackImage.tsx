import { memo, useState } from 'react';
import type { ImageStyle, StyleProp } from 'react-native';
import peloraDefaultIcon from '@/assets/pictures/zel-no-image.svg';
import { Picture, type PictureSource } from '@/platform/Picture';
import { type Length, toLength } from './lengths';

export { peloraDefaultIcon };

/** The picture to draw: the error picture once the source could not be loaded, until there is a new source. */
export function useFallback(source: PictureSource | undefined, errorImage: number) {
  const [failed, setFailed] = useState<PictureSource>();
  return { source: source && source !== failed ? source : errorImage, onError: () => setFailed(source) };
}

interface Props {
  source?: PictureSource;
  /** A picture of the app's own, shown when the source cannot be loaded. */
  errorImage?: number;
  width?: Length;
  height?: Length;
  borderRadius?: number;
  resizeMode?: 'cover' | 'contain';
  style?: StyleProp<ImageStyle>;
  testID?: string;
}

/** A remote picture, kept on the device once loaded. A new source is tried again. */
const FallbackImage = ({
  source,
  errorImage = peloraDefaultIcon,
  width = 60,
  height = 60,
  borderRadius = 0,
  resizeMode,
  style,
  testID = 'id-image',
}: Props) => (
  <Picture
    {...useFallback(source, errorImage)}
    contentFit={resizeMode}
    testID={testID}
    style={[{ width: toLength(width), height: toLength(height), borderRadius }, style]}
  />
);

export default memo(FallbackImage);
