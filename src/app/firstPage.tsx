/**
 * Draws the first screen as HTML when the app is built for browsers. The built page contains this HTML, so that users
 * see the screen before the app's script is loaded.
 */
import { SafeAreaView } from '@ui/kit';
import { getTheme, setTheme } from '@ui/theme';
import type { ReactNode } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { StyleSheet } from 'react-native';
import { THEMES } from '@/config/constants';
import { DATABASE_FILES } from '@/config/databaseFiles';
import { EnglishTranslations } from '@/i18n/english';
import { Translator } from '@/i18n/translator';
import { readDatabaseFiles } from '@/platform/database';
import { createMemoryFiles } from '@/platform/database/memoryFiles';
import { fontRules } from '@/platform/fonts.web';
import { AppFrame } from './AppFrame';
import { lockSplash } from './lockSplash';

const draw = (screen: ReactNode) =>
  renderToStaticMarkup(
    <AppFrame>
      <SafeAreaView>{screen}</SafeAreaView>
    </AppFrame>,
  );

/**
 * Returns the styles for the head of the page, and the HTML of each possible first screen by its name. All are in
 * English, because other languages are only loaded when the app runs. `addressOf` returns the URL of a font file.
 */
export async function drawFirstPage(addressOf: (fontFile: number) => string) {
  Translator.translations = { [Translator.locale]: EnglishTranslations };
  await readDatabaseFiles(DATABASE_FILES, createMemoryFiles());
  const { default: PrivacyPolicyScreen } = await import('@/scenes/onboarding/PrivacyPolicyScreen');
  const { default: PinScreen } = await import('@/scenes/pin/PinScreen');

  const splashes: Record<string, string> = { new: draw(<PrivacyPolicyScreen onSuccess={() => {}} />) };
  for (const theme of Object.values(THEMES)) {
    setTheme(theme);
    const lock = draw(<PinScreen isPortrait componentId="" goBack={async () => {}} onKeysLost={() => {}} />);
    const { digitFilled } = getTheme().components.pinModal;
    splashes[lockSplash(theme)] = `<style>.typed > * { background: ${digitFilled} !important }</style>${lock}`;
  }
  // React Native for the web looks for an existing style sheet with this id, and adds the styles of later screens to
  // it.
  const { id, textContent } = (StyleSheet as unknown as { getSheet(): { id: string; textContent: string } }).getSheet();
  return { splashes, styles: `<style id="${id}">${textContent}</style><style>${fontRules(addressOf)}</style>` };
}
