/** The functions of the page view on the screen that `RNCorvaneBrowser` calls. Null if no page view is shown. */
interface ShownPage {
  clearCache(): void;
  /** Deletes the cookies and stored data of the page's site. */
  forget(): void;
}

export const shownPage: { current: ShownPage | null } = { current: null };
