/** What `RNCorvaneBrowser` can ask of the page view on the screen. Null if there is none. */
interface ShownPage {
  clearCache(): void;
  /** Deletes the cookies and storage of the page's own site. */
  forget(): void;
}

export const shownPage: { current: ShownPage | null } = { current: null };
