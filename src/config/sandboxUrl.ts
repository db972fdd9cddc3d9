import settings from './settings.json';

/** Where values that begin with a slash lead. */
export const sandboxUrl = settings.SANDBOX_URL;
