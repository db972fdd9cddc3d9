/**
 * Draws pictures as plain `img` elements, because lists contain hundreds of pictures, and any additional element around
 * each one would slow them down.
 */
import { Asset } from 'expo-asset';
import { StyleSheet } from 'react-native';
import { unstable_createElement as createElement } from 'react-native-web';
import type { PictureProps, PictureSource } from './Picture';

const urlOf = (source?: PictureSource) => {
  if (typeof source === 'number') return Asset.fromModule(source).uri;
  return (typeof source === 'string' ? source : source?.uri) || undefined;
};

export const Picture = ({ source, contentFit = 'cover', style, onError, ...props }: PictureProps) => {
  const url = urlOf(source);
  return createElement('img', {
    alt: '',
    draggable: false,
    ...props,
    // Hides the browser's icon for a broken picture, which means nothing to the user.
    onError: ({ currentTarget }: { currentTarget: HTMLElement }) => {
      currentTarget.style.visibility = 'hidden';
      onError?.();
    },
    // A new `key` creates a new element for each new URL. Otherwise the old picture would stay visible until the new
    // one is loaded.
    key: url,
    src: url,
    // Hides the element if there is no URL. Otherwise the browser would draw a border around the empty picture.
    style: [styles.picture, styles[contentFit], style, !url && styles.missing],
  });
};

export const loadPicture = (url: string) =>
  new Promise<boolean>((resolve) => {
    const picture = new Image();
    picture.onload = () => resolve(true);
    picture.onerror = () => resolve(false);
    picture.src = url;
  });

const styles = StyleSheet.create({
  picture: {
    width: '100%',
    height: '100%',
    flexShrink: 0,
    borderWidth: 0,
    borderStyle: 'solid',
    boxSizing: 'border-box',
  },
  missing: { opacity: 0 },
  cover: { objectFit: 'cover' },
  contain: { objectFit: 'contain' },
});
