/** Restarts or closes the wallet. */
import { reloadAppAsync } from 'expo';
import { BackHandler } from 'react-native';

export const restartApp = (): Promise<void> => reloadAppAsync();

/** Closes the wallet on Android. Does nothing on iPhones, where only the user can close an app. */
export const exitApp = () => BackHandler.exitApp();
