/** In a browser the wallet draws its alerts itself. */
export const setAppearance = (_scheme: 'dark' | 'light') => {};
