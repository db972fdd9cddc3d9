/** `npm start`: the built wallet and the sandbox on one port. */
import { buildWallet, dist } from './build.mjs';
import { openSandbox } from './sandbox.mjs';
import { writeSettings } from './settings.mjs';

export async function run() {
  const { PORT = '8620', HOST } = process.env;
  const settings = writeSettings(process.env);
  await buildWallet();
  const services = Object.values(settings).filter((value) => /^https?:/.test(value));
  const { url } = await openSandbox({
    port: Number(PORT),
    host: HOST,
    staticFolder: dist,
    services: services.map((address) => new URL(address).origin),
  });
  console.log(`Pelora runs at ${url}`);
}
