/** Colours, fonts and icon sizes of the header, in the current and in the legacy style. */
import { createContext, use } from 'react';
import { type Color, type Gradient, type Theme, useTheme } from '../theme';
import { theme as modes } from '../tokens/legacy';

interface HeaderStyle {
  title: { montserratBold?: true; color?: Color };
  searchButton?: Color;
  closeButton?: Color;
  closeSize: number;
  backButton?: Color;
  searchIcon?: Color;
  selection?: string;
  closeSearch: Color;
  /**
   * Goes straight into a React Native style, as `typedText` does, so it must be a real colour and
   * not a palette path such as 'common.icon'.
   */
  border: string;
  typedText: string;
  previewGradient: Gradient;
  previewBackground: Color;
  previewText?: Color;
}

const currentStyle = ({ common }: Theme): HeaderStyle => ({
  title: { montserratBold: true },
  closeSize: 21,
  closeSearch: 'common.icon',
  border: common.borderColor,
  typedText: common.text,
  previewGradient: 'common.gradient.primary',
  previewBackground: 'common.background',
});

export const legacyStyle = (theme: Theme): HeaderStyle => {
  const text = modes.primaryText({ theme });
  return {
    title: { color: text },
    searchButton: text,
    closeButton: text,
    closeSize: 13,
    backButton: text,
    searchIcon: theme.common.quietText,
    selection: theme.common.quietText,
    closeSearch: text,
    border: 'black',
    typedText: text,
    previewGradient: modes.primaryGradient({ theme }),
    previewBackground: modes.background({ theme }),
    previewText: theme.common.quietText,
  };
};

/**
 * Holds a function of the theme instead of a finished style, so a theme change reaches the header
 * without a new context value. Without a provider, `currentStyle` applies.
 */
export const HeaderStyleContext = createContext(currentStyle);
/**
 * Builds a new object on each call, so compare or memoize its fields, not the object itself.
 */
export const useHeaderStyle = () => use(HeaderStyleContext)(useTheme());
