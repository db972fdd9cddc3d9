/**
 * Matches the sandbox's host names: "localhost" and its subdomains, such as "tidepool.localhost:8620". Each subdomain
 * is a site. Sites can't be reached under an IP address, because an IP address has no subdomains.
 */
const HOST = /^(?:([a-z\d-]+)\.)?localhost(:\d+)?$/;

/** Returns the name of the site that a host belongs to, or undefined for the sandbox's own host. */
export const siteOf = (host: string) => HOST.exec(host)?.[1];

/** Returns the URL of a site on the same sandbox. `origin` may be that of the sandbox or of any of its sites. */
export const siteUrl = (origin: string, name: string) => {
  const { protocol, port } = new URL(origin);
  return `${protocol}//${name}.localhost${port && `:${port}`}`;
};

/** Returns the host whose subdomains are the sandbox's sites: "localhost" instead of an IP address. */
export const sitesHost = (host: string) => host.replace(/^[\d.]+(?=:|$)/, 'localhost');
