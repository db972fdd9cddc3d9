/*
 * Shows a picture of fixed size inside a plain view. `useFallback` turns the source and the error
 * image into the properties of `Picture`, and memoisation skips rendering while the properties
 * stay the same.
 */
import { memo } from 'react';
import { type ImageStyle, type StyleProp, View } from 'react-native';
import { Picture, type PictureSource } from '@/platform/Picture';
import { peloraDefaultIcon as CorvaneIcon, useFallback } from '../kit/FallbackImage';

/** @public */
export { CorvaneIcon };

interface Props {
  source?: PictureSource;
  errorImage?: number;
  /**
   * Wins over a width in `style`, because the size comes last in the style array.
   */
  width?: number;
  height?: number;
  resizeMode?: 'cover' | 'contain';
  /** Style of the picture, not of the view around it. */
  style?: StyleProp<ImageStyle>;
  testID?: string;
}

function FallbackImage({
  source,
  errorImage = CorvaneIcon,
  width = 60,
  height = 60,
  resizeMode,
  style,
  testID = 'id-image',
}: Props) {
  return (
    <View testID={testID}>
      <Picture {...useFallback(source, errorImage)} contentFit={resizeMode} style={[style, { width, height }]} />
    </View>
  );
}

export default memo(FallbackImage);
