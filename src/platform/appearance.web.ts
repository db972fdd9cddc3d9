/** Does nothing, because in a browser the wallet draws its own alerts. */
export const setAppearance = (_scheme: 'dark' | 'light') => {};
