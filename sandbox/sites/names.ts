/**
 * Matches the sandbox's host names: "localhost", or a site's name before it, such as "tidepool.localhost:8620". Sites
 * don't work under an IP address, because no name can stand before one.
 */
const HOST = /^(?:([a-z\d-]+)\.)?localhost(:\d+)?$/;

/** Returns the name of the site that a host belongs to, or undefined for the sandbox's own host. */
export const siteOf = (host: string) => HOST.exec(host)?.[1];

/** Returns the address of a site of the same sandbox. `origin` may be any address of the sandbox. */
export const siteUrl = (origin: string, name: string) => {
  const { protocol, port } = new URL(origin);
  return `${protocol}//${name}.localhost${port && `:${port}`}`;
};

/** Returns the host below which the sandbox's sites have their names: "localhost" instead of an IP address. */
export const sitesHost = (host: string) => host.replace(/^[\d.]+(?=:|$)/, 'localhost');
