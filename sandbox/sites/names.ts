/** Names stand before "localhost" alone: an address of numbers takes none. */
const HOST = /^(?:([a-z\d-]+)\.)?localhost(:\d+)?$/;

/** Nothing for the sandbox's own address. */
export const siteOf = (host: string) => HOST.exec(host)?.[1];

/** The address of a site of the same sandbox. */
export const besides = (origin: string, name: string) => {
  const { protocol, port } = new URL(origin);
  return `${protocol}//${name}.localhost${port && `:${port}`}`;
};

/** What the names of the sandbox's sites end in. */
export const homeOf = (host: string) => host.replace(/^[\d.]+(?=:|$)/, 'localhost');
