import { memo, useEffect, useState } from 'react';
import type { ImageStyle, StyleProp } from 'react-native';
import peloraDefaultIcon from '@/assets/pictures/zel-no-image.svg';
import { loadPicture, Picture, type PictureSource } from '@/platform/Picture';
import { sleep } from '@/utils/time';
import { type Length, toLength } from './lengths';

export { peloraDefaultIcon };

/** Milliseconds until a picture that failed to load is requested again. The pause doubles with each retry. */
const FIRST_RETRY_DELAY = 5_000;

/**
 * Returns the picture to draw, and the `onError` handler for it. If `source` fails to load, the picture is `errorImage`
 * until a retry succeeds or the caller passes another source.
 */
export function useFallback(source: PictureSource | undefined, errorImage: number | null) {
  const [failed, setFailed] = useState<PictureSource>();
  const missing = source === failed ? source : undefined;
  useEffect(() => {
    const url = typeof missing === 'object' ? missing?.uri : missing;
    if (typeof url !== 'string') return;
    let isWanted = true;
    async function tryAgain(url: string) {
      let pause = FIRST_RETRY_DELAY;
      do {
        await sleep(pause);
        pause *= 2;
      } while (isWanted && !(await loadPicture(url)));
      if (isWanted) setFailed(undefined);
    }
    void tryAgain(url);
    return () => {
      isWanted = false;
    };
  }, [missing]);
  return { source: source && source !== failed ? source : errorImage, onError: () => setFailed(source) };
}

interface Props {
  source?: PictureSource;
  /** A bundled picture, shown when the source cannot be loaded; null for none. */
  errorImage?: number | null;
  width?: Length;
  height?: Length;
  borderRadius?: number;
  resizeMode?: 'cover' | 'contain';
  style?: StyleProp<ImageStyle>;
  testID?: string;
}

/** A picture from a URL, cached on the device. Shows `errorImage` if the URL can't be loaded. */
const FallbackImage = ({
  source,
  errorImage = peloraDefaultIcon,
  width = 60,
  height = 60,
  borderRadius = 0,
  resizeMode,
  style,
  testID = 'id-image',
}: Props) => {
  const shown = useFallback(source, errorImage);
  return (
    <Picture
      source={shown.source}
      onError={shown.onError}
      contentFit={resizeMode}
      testID={testID}
      style={[{ width: toLength(width), height: toLength(height), borderRadius }, style]}
    />
  );
};

export default memo(FallbackImage);
