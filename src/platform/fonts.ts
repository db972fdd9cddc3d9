/** Loads the wallet's fonts on phones. */
import { Montserrat_700Bold } from '@expo-google-fonts/montserrat/700Bold';
import { Rubik_300Light } from '@expo-google-fonts/rubik/300Light';
import { Rubik_400Regular } from '@expo-google-fonts/rubik/400Regular';
import { Rubik_500Medium } from '@expo-google-fonts/rubik/500Medium';
import { Rubik_700Bold } from '@expo-google-fonts/rubik/700Bold';
import { loadAsync } from 'expo-font';
import corvane from '@/assets/fonts/corvane.ttf';

/** The fonts that the first screen uses. */
const FIRST = {
  corvane,
  'Rubik-Regular': Rubik_400Regular,
  'Rubik-Medium': Rubik_500Medium,
  'Montserrat-Bold': Montserrat_700Bold,
};
const FURTHER = { 'Rubik-Light': Rubik_300Light, 'Rubik-Bold': Rubik_700Bold };

/** Loads fonts. If a font can't be loaded, its texts are drawn in the phone's default font. */
const load = (fonts: Record<string, number>) => loadAsync(fonts).catch(() => {});

/** Resolves when the fonts of the first screen are loaded or couldn't be loaded. */
export async function loadTextFonts(): Promise<void> {
  await load(FIRST);
  void load(FURTHER);
}
