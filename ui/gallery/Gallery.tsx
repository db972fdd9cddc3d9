/**
 * Shows all widgets in both themes, for the developers of the wallet: `npm run gallery`. Not part of the wallet. The
 * URL selects a page and a theme, such as `/#Buttons/light`.
 */
import { registerRootComponent } from 'expo';
import type { ComponentType } from 'react';
import { useSyncExternalStore } from 'react';
import { ScrollView } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { THEMES } from '@/config/constants';
import { loadTextFonts } from '@/platform/fonts';
import { DialogHost, ToastHost } from '../feedback';
import { Container, Text, Touchable } from '../kit';
import { getTheme, setTheme, ThemeProvider } from '../theme';
import { Amounts } from './pages/Amounts';
import { Buttons } from './pages/Buttons';
import { Colors } from './pages/Colors';
import { Feedback } from './pages/Feedback';
import { Headers } from './pages/Headers';
import { Icons } from './pages/Icons';
import { Inputs } from './pages/Inputs';
import { Kit } from './pages/Kit';
import { LegacyKit } from './pages/LegacyKit';
import { Lists } from './pages/Lists';
import { LongList } from './pages/LongList';
import { Pictures } from './pages/Pictures';
import { SendSummary } from './pages/SendSummary';
import { Texts } from './pages/Texts';
import { Toggles } from './pages/Toggles';

/**
 * The keys are the tab labels and also the page names in the URL, and their order is the order of
 * the tabs.
 */
const PAGES: Record<string, ComponentType> = {
  Buttons,
  Toggles,
  Feedback,
  Headers,
  Inputs,
  Lists,
  Amounts,
  SendSummary,
  Icons,
  Pictures,
  LongList,
  Kit,
  Texts,
  Colors,
  LegacyKit,
};

/**
 * Returns the function that unsubscribes, as `useSyncExternalStore` expects. It is defined outside
 * the component so that it stays the same function; a new one at each render would make React
 * subscribe again.
 */
function subscribeAddress(listener: () => void) {
  window.addEventListener('hashchange', listener);
  return () => window.removeEventListener('hashchange', listener);
}

/**
 * Sets the theme and returns it. The React Compiler caches a call whose arguments don't change, so a bare `getTheme()`
 * in the component would keep returning the first theme.
 */
function themeOf(mode: string) {
  // Any mode other than `light` selects the dark theme. This runs while `Gallery` renders, so the
  // theme is already set when the page below it renders.
  setTheme(mode === 'light' ? THEMES.light : THEMES.dark);
  return getTheme();
}

function Gallery() {
  // `#Buttons/light` gives the name `Buttons` and the mode `light`; an empty hash gives an empty
  // name and `dark`. The split happens outside the snapshot function, because a new array from
  // each call would look like a change and make React render endlessly.
  const [name = '', mode = 'dark'] = useSyncExternalStore(subscribeAddress, () => location.hash.slice(1)).split('/');
  // An unknown or empty name shows `Buttons`. The tabs compare components instead of names, so the
  // right tab is highlighted in that case too.
  const Page = PAGES[name] ?? Buttons;
  // Returns a press handler that only changes the hash. The `hashchange` event then renders the
  // gallery again, so the URL is the only place where page and theme are kept.
  const open = (page: string, theme: string) => () => location.assign(`#${page}/${theme}`);

  // The key on the provider remounts everything inside when the theme changes, so nothing keeps
  // values of the previous theme. The key on the second `ScrollView` makes each page start at the
  // top.
  return (
    <SafeAreaProvider>
      <ThemeProvider key={mode} value={themeOf(mode)}>
        <Container>
          <ScrollView
            horizontal
            style={{ flexGrow: 0, flexShrink: 0 }}
            contentContainerStyle={{ padding: 12, gap: 16 }}
          >
            <Touchable onPress={open(name, mode === 'light' ? 'dark' : 'light')}>
              <Text size="tiny">{mode === 'light' ? '☀' : '☾'}</Text>
            </Touchable>
            {Object.keys(PAGES).map((page) => (
              <Touchable key={page} onPress={open(page, mode)}>
                <Text size="tiny" color={PAGES[page] === Page ? 'common.text' : 'components.tokenItem.displayName'}>
                  {page}
                </Text>
              </Touchable>
            ))}
          </ScrollView>
          <ScrollView key={name} contentContainerStyle={{ paddingBottom: 40 }}>
            <Page />
          </ScrollView>
        </Container>
        <DialogHost />
        <ToastHost />
      </ThemeProvider>
    </SafeAreaProvider>
  );
}

/**
 * Registers the gallery only after the fonts have loaded, so that no page is drawn without them.
 */
export const start = () => loadTextFonts().then(() => registerRootComponent(Gallery));
