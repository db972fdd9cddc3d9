/** Starts the sandbox for the npm commands, on the port and the host that the user chose. */
import { once } from 'node:events';
import { createServer } from 'node:net';
import { networkInterfaces } from 'node:os';
import { tsImport } from 'tsx/esm/api';
import { Problem } from './problem.mjs';

/** Returns the IP address under which other devices in the local network reach this computer. */
export const networkAddress = () =>
  Object.values(networkInterfaces())
    .flat()
    .find(({ family, internal }) => family === 'IPv4' && !internal)?.address ?? 'localhost';

/** Returns the port from the environment variable PORT, or the default port. */
export function chosenPort(usual = 8620) {
  const { PORT } = process.env;
  const port = Number(PORT || usual);
  if (Number.isInteger(port) && port >= 0 && port < 65_535) return port;
  throw new Problem(`PORT is ${PORT}, but must be a number below 65535.`);
}

function problemOf({ code }, port, host) {
  if (code === 'EADDRINUSE')
    return `Port ${port} is already in use. Stop the program that uses it, or set PORT to another port.`;
  if (code === 'EACCES') return `Port ${port} needs administrator rights. Set PORT to a port above 1023.`;
  return `HOST is ${host}, but must be an address of this computer, or 0.0.0.0 for all its addresses.`;
}

/** Throws a `Problem` if the sandbox couldn't listen on this port and host. */
export async function checkPort({ port, host = '127.0.0.1' }) {
  const server = createServer();
  try {
    await once(server.listen(port, host), 'listening');
  } catch (error) {
    throw new Problem(problemOf(error, port, host));
  }
  server.close();
  await once(server, 'close');
}

export async function openSandbox(options) {
  await checkPort(options);
  const { startSandbox } = await tsImport('../sandbox/index.ts', import.meta.url);
  return startSandbox(options);
}
