import settings from './settings.json';

/**
 * The development server and its sandbox use two neighbouring ports. A built wallet is served by the sandbox itself.
 */
const nextPort = ({ protocol, hostname, port }: Location) => `${protocol}//${hostname}:${Number(port) + 1}`;

const sandboxOfPage = () => (__DEV__ ? nextPort(location) : location.origin);

/**
 * Address of the sandbox. Unit tests have no page whose address could be used, so they take the one from the settings.
 */
export const sandboxUrl = typeof document === 'undefined' ? settings.SANDBOX_URL : sandboxOfPage();
