import type { PictureSource } from '@/platform/Picture';

/** The URL of a picture, or a picture that is part of the app. */
export type SitePicture = Exclude<PictureSource, undefined>;

/**
 * Chooses the picture of a site. This is its first image, unless that is a GIF or SVG file and the site has an icon. If
 * there are several icons, returns them all: the caller measures them and takes the widest.
 */
export function choosePicture(images: readonly SitePicture[], favicons: readonly (string | null)[]) {
  const [picture = null] = images;
  const icons = favicons.flatMap((icon) => icon ?? []);
  if (typeof picture === 'string' ? picture && !/\.(gif|svg)$/.test(picture) : picture) return { picture };
  return icons.length > 1 ? { icons } : { picture: icons[0] ?? picture };
}
