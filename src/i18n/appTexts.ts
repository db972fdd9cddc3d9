/**
 * Texts that the CMS has no documents for: what a screen needs beside the catalogue. Look there first; a text that says
 * the same serves here as well.
 */
export const appTexts = {
  updateAvailable: {
    title: 'Update available',
    message: 'A new version of Pelora is ready. Update to keep your wallet safe and fast.',
    notNow: 'Not now',
    goToAppStore: 'Update',
  },
} as const;
