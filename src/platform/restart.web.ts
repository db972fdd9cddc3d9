import { leavePage } from './back.web';

export const restartApp = async (): Promise<void> => location.reload();

export const exitApp = () => leavePage();
