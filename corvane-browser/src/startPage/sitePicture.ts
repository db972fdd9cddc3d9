import type { PictureSource } from '@/platform/Picture';

/** The URL of a picture, or a picture that is part of the app. */
export type SitePicture = Exclude<PictureSource, undefined>;

/**
 * Chooses the picture of a site: its first image, or an icon if the site has no image or only a GIF or SVG file. If
 * there are several icons, returns them all. The caller then measures the icons and takes the widest.
 */
export function choosePicture(images: readonly SitePicture[], favicons: readonly (string | null)[]) {
  const [picture = null] = images;
  const icons = favicons.flatMap((icon) => icon ?? []);
  if (typeof picture === 'string' ? picture && !/\.(gif|svg)$/.test(picture) : picture) return { picture };
  return icons.length > 1 ? { icons } : { picture: icons[0] ?? picture };
}
