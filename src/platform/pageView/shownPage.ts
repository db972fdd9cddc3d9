/** What `RNCorvaneBrowser` may ask of the view that is on screen, if there is one. */
interface ShownPage {
  clearCache(): void;
  /** Cookies and storage of the page's own site. */
  forget(): void;
}

export const shownPage: { current: ShownPage | null } = { current: null };
