/** A browser's page holds what the wallet begins with already: it stands there before the wallet's script does. */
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

/** For the head of the page, and what it may begin with, by name; in English, as it is built in. */
export async function drawFirstPage(addressOf: (fontFile: number) => string) {
  Translator.translations = { [Translator.locale]: EnglishTranslations };
  await readDatabaseFiles(DATABASE_FILES, createMemoryFiles());
  const { default: PrivacyPolicyScreen } = await import('@/scenes/onboarding/PrivacyPolicyScreen');
  const { default: PinScreen } = await import('@/scenes/pin/PinScreen');

  const splashes: Record<string, string> = { new: draw(<PrivacyPolicyScreen onSuccess={() => {}} />) };
  for (const theme of Object.values(THEMES)) {
    setTheme(theme);
    const lock = draw(<PinScreen componentId="" goBack={async () => {}} onKeysLost={() => {}} />);
    const { digitFilled } = getTheme().components.pinModal;
    splashes[lockSplash(theme)] = `<style>.typed > * { background: ${digitFilled} !important }</style>${lock}`;
  }
  // The framework finds its sheet by this name, and goes on in it.
  const { id, textContent } = (StyleSheet as unknown as { getSheet(): { id: string; textContent: string } }).getSheet();
  return { splashes, styles: `<style id="${id}">${textContent}</style><style>${fontRules(addressOf)}</style>` };
}
