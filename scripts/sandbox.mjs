/** Starts the sandbox for a person, on the port and for the devices they ask for. */
import { networkInterfaces } from 'node:os';
import { tsImport } from 'tsx/esm/api';
import { Problem } from './problem.mjs';

/** This machine's address for other devices in the same network. */
export const networkAddress = () =>
  Object.values(networkInterfaces())
    .flat()
    .find(({ family, internal }) => family === 'IPv4' && !internal)?.address ?? 'localhost';

export async function openSandbox(options) {
  const { startSandbox } = await tsImport('../sandbox/index.ts', import.meta.url);
  try {
    return await startSandbox(options);
  } catch (error) {
    if (error.code !== 'EADDRINUSE') throw error;
    throw new Problem(`Port ${options.port} is taken. Stop what uses it, or choose another one with PORT.`);
  }
}
