/** What every part of the browser looks up: colours and texts, by their dotted paths. */
import { createTheme, type Theme, ThemeProvider, useTheme as useHostTheme } from '@ui/theme';
import { darkPalette, lightPalette, type Palette } from '@ui/theme/palettes';
import { type ComponentType, createContext, type ReactNode, use, useState } from 'react';
import { valueAt } from '@/utils/valueAt';
import { CARD_TYPES, DEFAULT_THEME, THEMES } from './constants';
import { findTerm, getTermsByLocation, type TermPath, type TermTree } from './terms';

/** Sections that the host gives replace the browser's own; the wallet's kit finds its colours beside them. */
function buildTheme(given: Partial<Palette>): Theme {
  const { mode } = { ...DEFAULT_THEME, ...given };
  const kit = mode === THEMES.dark ? darkPalette : lightPalette;
  return createTheme({ ...kit, ...DEFAULT_THEME, ...given }, '#f50');
}

interface Props<State> {
  initState?: State;
  children?: ReactNode;
}

/** The theme is made once; another one counts from the next mount on. */
export function ThemeContextProvider({ initState = {}, children }: Props<Partial<Palette>>) {
  const [theme] = useState(() => buildTheme(initState));
  return <ThemeProvider value={theme}>{children}</ThemeProvider>;
}

export function useTheme() {
  const theme = useHostTheme();
  return { theme, get: (path: string, fallback: unknown = '#f00') => valueAt(theme, path) ?? fallback };
}

/** A device that changes its language is followed at the next start. @public */
export const DEFAULT_TERMS = getTermsByLocation();

/** @public */
export const TermsContext = createContext<TermTree>(DEFAULT_TERMS);

export const TermsContextProvider = ({ initState = {}, children }: Props<TermTree>) => (
  <TermsContext value={{ ...DEFAULT_TERMS, ...initState }}>{children}</TermsContext>
);

export interface Terms {
  terms: TermTree;
  /** Empty when the path leads nowhere, unless a fallback is given. */
  get: (path: TermPath, fallback?: string) => string;
}

export function useTerms(): Terms {
  const terms = use(TermsContext);
  return { terms, get: (path, fallback) => findTerm(terms, path, fallback) };
}

const WithTerms = ({ component: Component, ...props }: { component: ComponentType<{ terms: Terms }> }) => (
  <Component {...props} terms={useTerms()} />
);

/** Hands a component the texts as its property `terms`. @public */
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
