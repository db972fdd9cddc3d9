/**
 * Loads the wallet's fonts in a browser. Each font is divided into small files, one for each script, such as Latin or
 * Cyrillic. Each file contains all weights. The browser downloads a file only when a text needs it.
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

/**
 * The weights of each font. If a font has no bold weight, browsers imitate one by drawing the letters thicker, which
 * looks bad. So fonts that are used for bold text have one.
 */
const FAMILIES: readonly [family: string, files: Files, weights: readonly string[]][] = [
  ['Rubik-Light', RUBIK, ['300']],
  ['Rubik-Regular', RUBIK, ['400', '700']],
  ['Rubik-Medium', RUBIK, ['500', '700']],
  ['Rubik-Bold', RUBIK, ['700']],
  ['Montserrat-Bold', MONTSERRAT, ['700']],
];
/** The fonts that the first screen uses. */
const FIRST = ['1em corvane', '400 1em Rubik-Regular', '500 1em Rubik-Medium', '700 1em Montserrat-Bold'];

interface Face {
  family: string;
  file: number;
  descriptors?: { weight: string; unicodeRange: string };
}

const faces = (): Face[] => [
  { family: 'corvane', file: corvane },
  ...FAMILIES.flatMap(([family, files, weights]) =>
    Object.entries(files).flatMap(([script, file]) =>
      weights.map((weight) => ({ family, file, descriptors: { weight, unicodeRange: ranges[script as Script] } })),
    ),
  ),
];

/**
 * Returns CSS rules that declare the fonts, for the head of the HTML page. `urlOf` returns the URL of a font file.
 */
export const fontRules = (urlOf: (file: number) => string) =>
  faces()
    .map(({ family, file, descriptors }) => {
      const { weight = 'normal', unicodeRange = 'U+0-10FFFF' } = descriptors ?? {};
      return `@font-face{font-family:${family};src:url(${urlOf(file)});font-weight:${weight};unicode-range:${unicodeRange}}`;
    })
    .join('');

/** Milliseconds to wait for the fonts. A font that is loaded later is still applied to visible texts. */
const FONT_TIMEOUT = 2_000;

/**
 * Resolves when the fonts of the first screen are loaded or couldn't be loaded, but at the latest after `FONT_TIMEOUT`.
 */
export async function loadTextFonts(): Promise<void> {
  // In a production build, the HTML page already declares the fonts. During development it doesn't, so they are
  // declared here.
  if (document.fonts.size === 0) {
    for (const { family, file, descriptors } of faces()) {
      document.fonts.add(new FontFace(family, `url(${Asset.fromModule(file).uri})`, descriptors));
    }
  }
  const loaded = Promise.allSettled(FIRST.map((font) => document.fonts.load(font)));
  await Promise.race([loaded, new Promise((resolve) => setTimeout(resolve, FONT_TIMEOUT))]);
}
