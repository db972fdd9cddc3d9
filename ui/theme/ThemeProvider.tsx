/*
 * Passes the theme down through a React context, whose default is the theme at load time.
 */
import { createContext, use } from 'react';
import { getTheme } from './theme';

const ThemeContext = createContext(getTheme());

/** Wraps every screen: `<ThemeProvider value={getTheme()}>`. */
export const ThemeProvider = ThemeContext.Provider;

export const useTheme = () => use(ThemeContext);
