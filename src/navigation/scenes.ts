/** Ids of the screens that other parts of the app refer to, and the positions of the tabs. */
export const scenes = {
  feedScreenID: 'feedScreenID',
  tronWebBrowserID: 'tronwebrowserhome',
  homeId: 'homeScreen',
  swapScreenId: 'swapScreen',
  settingsID: 'Pelora.settings',

  notificationTabIndex: 0,
  browserTabIndex: 1,
  homeTabIndex: 2,
  swapTabIndex: 3,
  menuTabIndex: 4,
} as const;
