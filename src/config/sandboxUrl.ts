import settings from './settings.json';

/** Address of the sandbox. Settings that begin with a slash are paths on it. */
export const sandboxUrl = settings.SANDBOX_URL;
