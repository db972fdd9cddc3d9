import { Image, type ImageProps } from 'expo-image';
import { memo, useState } from 'react';
import type { StyleProp } from 'react-native';
import peloraDefaultIcon from '@/assets/pictures/zel-no-image.svg';
import { View } from './boxes';
import type { Length } from './lengths';
import type { Declarations } from './styled';

export { peloraDefaultIcon };

type Source = ImageProps['source'];

/** The picture to draw: the error picture once the source could not be loaded, until there is a new source. */
export function useFallback(source: Source, errorImage: number) {
  const [failed, setFailed] = useState<Source>();
  return { source: source && source !== failed ? source : errorImage, onError: () => setFailed(source) };
}

interface Props {
  source?: Source;
  /** A picture of the app's own, shown when the source cannot be loaded. */
  errorImage?: number;
  width?: Length;
  height?: Length;
  borderRadius?: number;
  resizeMode?: 'cover' | 'contain';
  style?: StyleProp<Declarations>;
  testID?: string;
}

/** A remote picture, kept on the device once loaded. A new source is tried again. */
function FallbackImage({
  source,
  errorImage = peloraDefaultIcon,
  width = 60,
  height = 60,
  borderRadius = 0,
  resizeMode,
  style,
  testID = 'id-image',
}: Props) {
  const picture = useFallback(source, errorImage);
  return (
    <View testID={testID} width={width} height={height} borderRadius={borderRadius} style={style}>
      <Image
        {...picture}
        contentFit={resizeMode}
        accessible
        accessibilityLabel={testID}
        style={{ width: '100%', height: '100%', borderRadius }}
      />
    </View>
  );
}

export default memo(FallbackImage);
