/** Does nothing in a browser, where the wallet draws its own alerts. */
export const setAppearance = (_scheme: 'dark' | 'light') => {};
