/**
 * Reports the browser's own connection flag, which doesn't prove internet access.
 */
export const isOnline = async (): Promise<boolean> => navigator.onLine;
