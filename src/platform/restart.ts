/** Starting the wallet anew, and leaving it. */
import { reloadAppAsync } from 'expo';
import { BackHandler } from 'react-native';

export const restartApp = (): Promise<void> => reloadAppAsync();

/** iPhones have no way to leave an app but the user's own. */
export const exitApp = () => BackHandler.exitApp();
