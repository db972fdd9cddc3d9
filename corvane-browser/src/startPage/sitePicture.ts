import type { PictureSource } from '@/platform/Picture';

/** An address, or a picture of the app's own. */
export type SitePicture = Exclude<PictureSource, undefined>;

/**
 * The site's first picture. One that moves or is drawn stands back behind an icon; of several icons, which have to be
 * measured, behind the widest.
 */
export function choosePicture(images: readonly SitePicture[], favicons: readonly (string | null)[]) {
  const [picture = null] = images;
  const icons = favicons.flatMap((icon) => icon ?? []);
  if (typeof picture === 'string' ? picture && !/\.(gif|svg)$/.test(picture) : picture) return { picture };
  return icons.length > 1 ? { icons } : { picture: icons[0] ?? picture };
}
