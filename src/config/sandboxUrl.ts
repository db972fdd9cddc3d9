import settings from './settings.json';

/**
 * Base URL of the sandbox, the local server that simulates all back ends. Settings that begin with a slash are paths on
 * this server.
 */
export const sandboxUrl = settings.SANDBOX_URL;
