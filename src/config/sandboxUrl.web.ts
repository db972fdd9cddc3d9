import settings from './settings.json';

/**
 * During development, the sandbox runs on the port after that of the development server. A built wallet needs no second
 * port, because the sandbox itself serves it.
 */
const nextPort = ({ protocol, hostname, port }: Location) => `${protocol}//${hostname}:${Number(port) + 1}`;

const sandboxOfPage = () => (__DEV__ ? nextPort(location) : location.origin);

/**
 * Base URL of the sandbox, derived from the URL of the wallet's page. Unit tests have no page, so they use the URL from
 * the settings.
 */
export const sandboxUrl = typeof document === 'undefined' ? settings.SANDBOX_URL : sandboxOfPage();
