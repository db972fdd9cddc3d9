/**
 * A browser takes small files, one for each script and all weights of it. Those that aren't awaited are fetched when a
 * text needs them.
 */
import montserratCyrillic from '@fontsource-variable/montserrat/files/montserrat-cyrillic-wght-normal.woff2';
import montserratLatinExt from '@fontsource-variable/montserrat/files/montserrat-latin-ext-wght-normal.woff2';
import montserratLatin from '@fontsource-variable/montserrat/files/montserrat-latin-wght-normal.woff2';
import rubikArabic from '@fontsource-variable/rubik/files/rubik-arabic-wght-normal.woff2';
import rubikCyrillic from '@fontsource-variable/rubik/files/rubik-cyrillic-wght-normal.woff2';
import rubikHebrew from '@fontsource-variable/rubik/files/rubik-hebrew-wght-normal.woff2';
import rubikLatinExt from '@fontsource-variable/rubik/files/rubik-latin-ext-wght-normal.woff2';
import rubikLatin from '@fontsource-variable/rubik/files/rubik-latin-wght-normal.woff2';
import scripts from '@fontsource-variable/rubik/unicode.json';
import { Asset } from 'expo-asset';
import corvane from '@/assets/fonts/corvane.woff2';
import rubikSigns from '@/assets/fonts/rubik-signs.woff2';

const ranges = { ...scripts, signs: 'U+2243-2265' };
type Script = keyof typeof ranges;
type Files = Partial<Record<Script, number>>;

const RUBIK: Files = {
  latin: rubikLatin,
  'latin-ext': rubikLatinExt,
  cyrillic: rubikCyrillic,
  hebrew: rubikHebrew,
  arabic: rubikArabic,
  signs: rubikSigns,
};
const MONTSERRAT: Files = {
  latin: montserratLatin,
  'latin-ext': montserratLatinExt,
  cyrillic: montserratCyrillic,
};

/** A font of one weight is smeared to make it bolder: where a text may be bold there is a bold face, too. */
const FAMILIES: readonly [family: string, files: Files, weights: readonly string[]][] = [
  ['Rubik-Light', RUBIK, ['300']],
  ['Rubik-Regular', RUBIK, ['400', '700']],
  ['Rubik-Medium', RUBIK, ['500', '700']],
  ['Rubik-Bold', RUBIK, ['700']],
  ['Montserrat-Bold', MONTSERRAT, ['700']],
];
/** What a first screen is written in. */
const FIRST = ['Rubik-Regular', 'Rubik-Medium', 'Montserrat-Bold'];

function addFace(family: string, file: number, descriptors?: FontFaceDescriptors) {
  const face = new FontFace(family, `url(${Asset.fromModule(file).uri})`, descriptors);
  document.fonts.add(face);
  return face;
}

/** Texts can be drawn once this is done. A font that cannot be loaded holds nothing up. */
export async function loadTextFonts(): Promise<void> {
  const first = [addFace('corvane', corvane)];
  for (const [family, files, weights] of FAMILIES) {
    for (const [script, file] of Object.entries(files)) {
      for (const weight of weights) {
        const face = addFace(family, file, { weight, unicodeRange: ranges[script as Script] });
        if (script === 'latin' && weight === weights[0] && FIRST.includes(family)) first.push(face);
      }
    }
  }
  await Promise.allSettled(first.map((face) => face.load()));
}
