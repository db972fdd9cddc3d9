import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

const TAG = 'pages';

// Errors are ignored: if the screen can't be kept on, it turns off as usual.
export const activate = () => void activateKeepAwakeAsync(TAG).catch(() => {});
export const deactivate = () => void deactivateKeepAwake(TAG).catch(() => {});
