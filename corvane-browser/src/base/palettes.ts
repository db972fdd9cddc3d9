/**
 * The browser's own dark and light palette. The app that embeds the browser can replace single sections with its own
 * theme. Some colours end with a space. Keep the space, because apps that embed the browser receive the palettes
 * unchanged.
 */
import type { Theme } from '@ui/theme';

type BrowserPalette = Pick<Theme, 'browser' | 'mode'>;
type Mode = BrowserPalette['mode'];
/**
 * Taken from one colour field of the theme, so the helpers below accept exactly what the theme
 * accepts as a colour.
 */
type Literal = BrowserPalette['browser']['text'];

/**
 * `satisfies` makes the compiler demand an entry for each mode of the theme, while `as const`
 * keeps the exact strings as types.
 */
export const THEMES = { dark: 'dark', light: 'light' } as const satisfies Record<Mode, Mode>;

/**
 * Builds both palettes from one tree, so they can't differ in their keys, only in the colours that
 * `by` chooses.
 */
function palette(mode: Mode): BrowserPalette {
  // The dark colour comes first. Swapped arguments still compile, because both have the same type.
  // For example, `by('#000000', '#fff')` gives a black footer in dark mode and a white one in
  // light mode.
  const by = (dark: Literal, light: Literal) => (mode === THEMES.dark ? dark : light);
  const same = (color: Literal) => color;
  // Both points have y = 0.5, so the gradient runs horizontally, with its ends at x = 0.25 and x =
  // 0.75. `as const` keeps `colors` a pair instead of an array of any length.
  const button = (start: Literal, end: Literal) => ({
    start: { x: 0.25, y: 0.5 },
    end: { x: 0.75, y: 0.5 },
    colors: [start, end] as const,
    text: same('#fff'),
  });

  // Components read these colours by dotted paths through `useTheme`. The paths are plain strings,
  // so after a key is renamed, the compiler doesn't find the old paths, and `get` returns its
  // fallback, red by default. The `satisfies` at the end checks the tree against the theme's type
  // but keeps the literal types.
  const browser = {
    home: { title: by('#fff', '#27284E'), sectionText: by('#fff', '#7B7DB3') },
    container: {
      footer: by('#000000', '#fff'),
      iconColor: by('#585A92', '#C6C7EB'),
      body: by('#0B0B1E', '#fff'),
    },
    contextMenu: {
      background: by('#3F415D', '#F2F2F2'),
      borderColor: same('rgba(0, 0, 0, 0.5)'),
      icon: by('#fff', '#3D3F70'),
      text: by('#fff', '#5E60A2'),
    },
    cards: {
      background: by('#0B0B1E', '#FFFFFF'),
      border: by('#27284E', '#C6C7Eb'),
      line: same('#cb3f9a'),
      subtitle: by('#A1A3D2', '#545698'),
    },
    header: { background: by('#0B0B1E', '#fff'), explore: by('#fff ', '#5E60A2 '), more: same('#51526B') },
    footer: {
      background: by('#000000', '#fff'),
      sideMenu: { background: by('#2e2f47', '#C6C7EB') },
      icon: by('#fff', '#5E60A2'),
      iconDisabled: by('#585A92', '#C6C7EB'),
    },
    input: {
      textColor: by('#fff', '#7B7DB3'),
      background: by('#0B0B1E', '#fff'),
      iconColor: by('#5E60A2 ', '#7B7DB3 '),
      borderColor: by('#585A92', '#C6C7EB'),
      placeholderTextColor: same('#3D3F70'),
    },
    listModal: {
      time: by('#7476a2', '#3D3F70'),
      description: by('#66688F', '#7B7DB3'),
      voteIcon: same('#66688F'),
      voteIconActive: by('#FFF', '#000'),
    },
    thumbnail: { loadingPrimary: by('#2E2F47', '#FFFF'), loadingSecondary: by('#191A2A', '#F2F2F2') },
    text: by('#fff', '#27284E'),
    secondaryText: by('#585A92', '#7B7DB3'),
    icon: by('#fff', '#3D3F70'),
    secondaryIcon: by('#fff', '#7B7DB3'),
    highRiskModal: {
      text: by('#fff', '#27284E'),
      secondaryText: by('#fff', '#7B7DB3'),
      background: by('#27284E', '#fff'),
      button: { background: ['#EE3F71', '#7D3FF1'] },
    },
    toggle: {
      background: same('rgb(221, 222, 231)'),
      backgroundActive: same('rgb(238, 63, 113)'),
      backgroundInactive: same('rgb(102, 104, 143)'),
    },
    sign: {
      title: by('#fff', '#27284E'),
      background: by('rgba(0, 0, 0, 0.4)', 'rgba(255, 255, 255, 0.8)'),
      card: {
        background: by('#27284E', '#fff'),
        borderColor: by('#27284E', '#fff'),
        shadowColor: by('#27284E', 'rgba(0, 0, 0, 0.2)'),
      },
      listItem: {
        title: by('#C6C7EB', '#7B7DB2'),
        value: by('#FFFFFF', '#5E60A1'),
        background: by('#343560', '#F2F2F2'),
      },
      details: { background: same('#343560'), highRisk: { background: same('#F43942') } },
      pin: {
        digit: by('#585A92', '#C6C7EB'),
        digitFilled: by('#B9BAD7', '#585A9B'),
        key: by('#585A92', '#7B7DB3'),
        keyDisabled: by('#3f415b', '#B9BAD7'),
        icon: by('#585A92', '#7B7DB3'),
      },
      priorityButton: { border: same('#CB3485') },
      buttons: { cancel: button('#4E5092', '#5E60A2'), submit: button('#EE3F71', '#7D3FF1') },
    },
  } as const satisfies BrowserPalette['browser'];
  // `mode` goes along with the colours because `buildTheme` chooses the wallet's own palette by
  // it.
  return { browser, mode };
}

/** @public */
export const browserDark = palette(THEMES.dark);
/** Not selected anywhere in this project: exists for apps that embed the browser. @public */
export const browserLight = palette(THEMES.light);
/**
 * `buildTheme` lays this over the wallet's palette, then the embedding app's sections over both.
 * The merge is one level deep: an app that passes `browser` replaces that whole section, so it has
 * to be complete, and an app that passes only `mode` keeps the dark `browser` colours.
 */
export const DEFAULT_THEME = browserDark;
