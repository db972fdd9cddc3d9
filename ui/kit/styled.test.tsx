/*
 * Checks how `styled` turns properties and layers into a style, using the kit's real `box`, `row`
 * and `text` layers. The layers are applied to a component that prints its style as JSON, so no
 * native view is needed. `styleOf` sets a theme, renders an element to markup and parses the
 * printed style back into an object. The cases cover theme colours and fonts, the order of
 * declarations, ignored values and the switch between themes.
 */
import type { ComponentProps } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { StyleSheet } from 'react-native';
import { expect, test, vi } from 'vitest';
import { THEMES } from '@/config/constants';
import { getTheme, setTheme, ThemeProvider } from '../theme';

vi.mock('@/platform/screen', () => ({ screenSize: () => ({ width: 360, height: 640 }) }));
vi.mock('expo-asset', () => ({}));
// boxes.tsx passes `SafeAreaView` to `styled` as it loads, so the mock must export the name. It is
// not rendered here, so null is enough.
vi.mock('react-native-safe-area-context', () => ({ SafeAreaView: null }));

/**
 * Loaded dynamically, below the mocks, so that these modules and what they import receive the
 * replacements.
 */
const { box, row } = await import('./boxes');
const { text } = await import('./texts');
const { styled } = await import('./styled');

/** Renders the style that it receives as JSON, so that tests can compare it. */
const Probe = ({ style }: { style?: object }) => <>{JSON.stringify(StyleSheet.flatten(style))}</>;
const Box = styled(Probe, box);
/**
 * The same layers in the same order as the kit's `Row`, so the order of precedence is tested as
 * screens see it.
 */
const Row = styled(Probe, box, row);
const Text = styled(Probe, text);

/**
 * Each call sets the theme, dark unless told otherwise, so a test that used the light one does not
 * affect the next.
 */
function styleOf(element: React.JSX.Element, theme: (typeof THEMES)[keyof typeof THEMES] = THEMES.dark) {
  setTheme(theme);
  const markup = renderToStaticMarkup(<ThemeProvider value={getTheme()}>{element}</ThemeProvider>);
  // React escapes quotes in markup as `&quot;`, which `JSON.parse` can't read. Only quotes are
  // restored, so expected styles should not contain `&`, `<`, `>` or an apostrophe.
  return JSON.parse(markup.replaceAll('&quot;', '"'));
}

// Each row is compared with `toMatchObject`, so it names only the declarations it is about. The
// row with "balance.nothing" covers a path missing from the palette, which gives "#f00"; the cast
// gets it past the type check. The "rgba" row has a dot but must not be taken for a path.
test.for<[ComponentProps<typeof Text>, object]>([
  [{}, { fontFamily: 'Rubik-Medium', fontSize: 15.552, color: '#fff' }],
  [{ font: 'bold', light: true }, { fontFamily: 'Rubik-Light' }],
  [{ montserratBold: true, medium: true }, { fontFamily: 'Montserrat-Bold' }],
  [{ color: 'common.text', secondary: true }, { color: '#585A92' }],
  [{ color: 'balance.dropTrigger.selectCoin' }, { color: '#C6C7EB' }],
  [{ color: 'balance.nothing' as 'common.text' }, { color: '#f00' }],
  [{ color: 'rgba(0, 0, 0, 0.6)' }, { color: 'rgba(0, 0, 0, 0.6)' }],
])('a text with the properties %o has the right style', ([props, style]) => {
  expect(styleOf(<Text {...props} />)).toMatchObject(style);
});

test('a later declaration wins over an earlier one, even if one is a shorthand', () => {
  // `padding={3}` overwrites the earlier top padding on all sides, then "none" sets the left one
  // to 0. The right side keeps 3.
  expect(styleOf(<Box paddingTop="big" padding={3} paddingLeft="none" />)).toMatchObject({
    paddingTop: 3,
    paddingRight: 3,
    paddingLeft: 0,
  });
  expect(styleOf(<Row background="white" justify="center" justifyContent="flex-end" />)).toMatchObject({
    backgroundColor: 'white',
    justifyContent: 'flex-end',
  });
  // `style` counts as later than the properties, so its shorthand also replaces the horizontal
  // padding.
  expect(styleOf(<Box paddingX="big" style={{ padding: 1 }} />)).toMatchObject({ paddingLeft: 1, paddingTop: 1 });
});

test('properties that are 0, false or empty add no style', () => {
  // `toEqual` rejects extra keys, so only the two defaults of `box` may remain.
  expect(styleOf(<Box opacity={0} top={0} vertical={false} background={false} />)).toEqual({
    alignItems: 'stretch',
    justifyContent: 'flex-start',
  });
});

test('a style computed for one theme is not reused in the other', () => {
  // The same properties are rendered under both themes in a row. A cache that ignored the theme
  // would return the dark colour the second time.
  expect(styleOf(<Box background="common.background" />)).toMatchObject({ backgroundColor: '#0B0B1E' });
  expect(styleOf(<Box background="common.background" />, THEMES.light)).toMatchObject({ backgroundColor: '#FFFFFF' });
});
