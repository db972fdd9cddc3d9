/** A browser smears a font to make it bolder, unless it is given the bold one. That is fetched when a text needs it. */
import { Asset } from 'expo-asset';
import type { Font } from './fonts';

const face = (family: string, source: number, weight: string) => {
  const added = new FontFace(family, `url(${Asset.fromModule(source).uri})`, { weight });
  document.fonts.add(added);
  return added;
};

export async function loadFonts(fonts: readonly Font[]): Promise<void> {
  const loading = fonts.map(({ family, source, bold }) => {
    if (bold) face(family, bold, '600 900');
    return face(family, source, bold ? '100 500' : '100 900').load();
  });
  await Promise.allSettled(loading);
}
