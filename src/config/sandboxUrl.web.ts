import settings from './settings.json';

/** The development server's sandbox listens on the port after its own; the built wallet comes from the sandbox itself. */
const besides = ({ protocol, hostname, port }: Location) => `${protocol}//${hostname}:${Number(port) + 1}`;

const ofPage = () => (__DEV__ ? besides(location) : location.origin);

/** Unit tests have no page. */
export const sandboxUrl = typeof document === 'undefined' ? settings.SANDBOX_URL : ofPage();
