/** Restarts the wallet, or closes it. */
import { reloadAppAsync } from 'expo';
import { BackHandler } from 'react-native';

export const restartApp = (): Promise<void> => reloadAppAsync();

/** Does nothing on iPhones, where only the user can close an app. */
export const exitApp = () => BackHandler.exitApp();
