/** React contexts with the colours and texts of the browser. Components look both up by dotted paths. */
import { createTheme, type Theme, ThemeProvider, useTheme as useHostTheme } from '@ui/theme';
import { darkPalette, lightPalette, type Palette } from '@ui/theme/palettes';
import { type ComponentType, createContext, type ReactNode, use, useState } from 'react';
import { valueAt } from '@/utils/valueAt';
import { CARD_TYPES, DEFAULT_THEME, THEMES } from './constants';
import { findTerm, getTermsByLocation, type TermPath, type TermTree } from './terms';

/**
 * Builds the theme from the browser's own colours. Each section of colours in `given` replaces the browser's section of
 * the same name. The wallet's colours are included, because the shared UI components need them.
 */
function buildTheme(given: Partial<Palette>): Theme {
  const { mode } = { ...DEFAULT_THEME, ...given };
  const kit = mode === THEMES.dark ? darkPalette : lightPalette;
  return createTheme({ ...kit, ...DEFAULT_THEME, ...given }, '#f50');
}

interface Props<State> {
  initState?: State;
  children?: ReactNode;
}

/** Provides the theme. A changed `initState` has no effect until the component is mounted again. */
export function ThemeContextProvider({ initState = {}, children }: Props<Partial<Palette>>) {
  const [theme] = useState(() => buildTheme(initState));
  return <ThemeProvider value={theme}>{children}</ThemeProvider>;
}

export function useTheme() {
  const theme = useHostTheme();
  return { theme, get: (path: string, fallback: unknown = '#f00') => valueAt(theme, path) ?? fallback };
}

/**
 * The texts in the language that the device had at the start. A new language takes effect at the next start. @public
 */
export const DEFAULT_TERMS = getTermsByLocation();

/** @public */
export const TermsContext = createContext<TermTree>(DEFAULT_TERMS);

export const TermsContextProvider = ({ initState = {}, children }: Props<TermTree>) => (
  <TermsContext value={{ ...DEFAULT_TERMS, ...initState }}>{children}</TermsContext>
);

export interface Terms {
  terms: TermTree;
  /** Returns the text at a path. If the path doesn't exist, returns the fallback or an empty text. */
  get: (path: TermPath, fallback?: string) => string;
}

export function useTerms(): Terms {
  const terms = use(TermsContext);
  return { terms, get: (path, fallback) => findTerm(terms, path, fallback) };
}

const WithTerms = ({ component: Component, ...props }: { component: ComponentType<{ terms: Terms }> }) => (
  <Component {...props} terms={useTerms()} />
);

/** Passes the browser's texts to a component as the property `terms`. @public */
export function withTherms<Own extends object>(component: ComponentType<Own & { terms: Terms }> | string) {
  const name = typeof component === 'string' ? component : component.displayName || component.name || 'Component';
  const draw = (props: Own) => <WithTerms {...props} component={component as ComponentType<{ terms: Terms }>} />;
  return Object.assign(draw, { displayName: `Withterms(${name})` });
}

/** @public */
export const initStore = {
  awake: false,
  addresses: [],
  address: '',
  canGoBack: false,
  canGoForward: false,
  siteRefs: [],
  dapps: [],
  debugMode: false,
  debugList: [],
  history: [],
  bookmark: [],
  listModalVisible: false,
  listModalType: CARD_TYPES.history,
};
/** @public */
export const AppContext = createContext(initStore);
