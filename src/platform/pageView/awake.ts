import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

const TAG = 'pages';

// Where the screen can't be kept on, it goes off as always.
export const activate = () => void activateKeepAwakeAsync(TAG).catch(() => {});
export const deactivate = () => void deactivateKeepAwake(TAG).catch(() => {});
