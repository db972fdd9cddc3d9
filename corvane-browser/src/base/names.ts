/** What is read out for controls that show an icon only. */
export const NAMES = {
  back: 'Back',
  forward: 'Forward',
  home: 'Home',
  addFavorite: 'Add to favorites',
  removeFavorite: 'Remove from favorites',
  changeAccount: 'Change account',
  reload: 'Reload',
  more: 'More',
  copy: 'Copy the address',
  share: 'Share',
  close: 'Close',
  clear: 'Clear',
  edit: 'Edit the address',
} as const;
