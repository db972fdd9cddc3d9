/**
 * Checks that each module for browsers (`name.web.ts`) has the same exports as its counterpart for phones (`name.ts`).
 * If an export is missing or has a different type, this file doesn't compile.
 */
type Same<Phone, Browser extends Phone> = [Phone, Browser];

/**
 * A pair is checked only if it is listed here, so a new `name.web.ts` needs its own entry; the
 * order of the entries doesn't matter. The check comes from the constraint `Browser extends
 * Phone`, which works in one direction: an additional export in the browser module is accepted,
 * but one that only the phone module has is an error at that entry. For example, removing
 * `onPushOpened` from `push.web.ts` breaks the `./push` entry. Exported types such as `PushStatus`
 * aren't compared, because `typeof import` covers only values; `push.web.ts` can therefore import
 * them from `./push` without exporting them again. Being purely a type, the list loads none of
 * these modules at run time.
 */
export type Checked = [
  Same<typeof import('./announce'), typeof import('./announce.web')>,
  Same<typeof import('./appearance'), typeof import('./appearance.web')>,
  Same<typeof import('./RowsList'), typeof import('./RowsList.web')>,
  Same<typeof import('./back'), typeof import('./back.web')>,
  Same<typeof import('./biometrics'), typeof import('./biometrics.web')>,
  Same<typeof import('./camera'), typeof import('./camera.web')>,
  Same<typeof import('./clipboard'), typeof import('./clipboard.web')>,
  Same<typeof import('./database/fileDriver'), typeof import('./database/fileDriver.web')>,
  Same<typeof import('./device'), typeof import('./device.web')>,
  Same<typeof import('./dialogs'), typeof import('./dialogs.web')>,
  Same<typeof import('./FittingText'), typeof import('./FittingText.web')>,
  Same<typeof import('./fonts'), typeof import('./fonts.web')>,
  Same<typeof import('./keyValueStore'), typeof import('./keyValueStore.web')>,
  Same<typeof import('./links'), typeof import('./links.web')>,
  Same<typeof import('./locales'), typeof import('./locales.web')>,
  Same<typeof import('./mouse'), typeof import('./mouse.web')>,
  Same<typeof import('./network'), typeof import('./network.web')>,
  Same<typeof import('./orientation'), typeof import('./orientation.web')>,
  Same<typeof import('./pageView/CorvaneBrowser'), typeof import('./pageView/CorvaneBrowser.web')>,
  Same<typeof import('./pageView/RNCorvaneBrowser'), typeof import('./pageView/RNCorvaneBrowser.web')>,
  Same<typeof import('./push'), typeof import('./push.web')>,
  Same<typeof import('./randomness'), typeof import('./randomness.web')>,
  Same<typeof import('./RefreshControl'), typeof import('./RefreshControl.web')>,
  Same<typeof import('./restart'), typeof import('./restart.web')>,
  Same<typeof import('./screen'), typeof import('./screen.web')>,
  Same<typeof import('./screenCapture'), typeof import('./screenCapture.web')>,
  Same<typeof import('./secureStorage'), typeof import('./secureStorage.web')>,
  Same<typeof import('./share'), typeof import('./share.web')>,
  Same<typeof import('./splash'), typeof import('./splash.web')>,
  Same<typeof import('./spaceKey'), typeof import('./spaceKey.web')>,
  Same<typeof import('./stretchPin'), typeof import('./stretchPin.web')>,
  Same<typeof import('./typedKeys'), typeof import('./typedKeys.web')>,
];
