/*
 * Hands the fonts for texts to `loadFonts` in two batches. `loadTextFonts` waits for the first and
 * only starts the second.
 */
import { Montserrat_700Bold } from '@expo-google-fonts/montserrat/700Bold';
import { Rubik_300Light } from '@expo-google-fonts/rubik/300Light';
import { Rubik_400Regular } from '@expo-google-fonts/rubik/400Regular';
import { Rubik_500Medium } from '@expo-google-fonts/rubik/500Medium';
import { Rubik_700Bold } from '@expo-google-fonts/rubik/700Bold';
import corvane from '@/assets/fonts/corvane.ttf';
import { loadFonts } from '@/platform/fonts';

/** What a first screen is written in. */
const FIRST = [
  { family: 'corvane', source: corvane },
  { family: 'Rubik-Regular', source: Rubik_400Regular, bold: Rubik_700Bold },
  { family: 'Rubik-Medium', source: Rubik_500Medium, bold: Rubik_700Bold },
  { family: 'Montserrat-Bold', source: Montserrat_700Bold },
];
const FURTHER = [
  { family: 'Rubik-Light', source: Rubik_300Light },
  { family: 'Rubik-Bold', source: Rubik_700Bold },
];

/** Texts can be drawn once this is done. */
export async function loadTextFonts() {
  await loadFonts(FIRST);
  // Not awaited, so that the caller can go on. A text in Rubik-Light or Rubik-Bold may therefore
  // be drawn before its font has arrived.
  loadFonts(FURTHER);
}
