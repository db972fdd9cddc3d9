/** `npm start`: builds the wallet and serves it together with the sandbox on one port. */
import { buildWallet, dist } from './build.mjs';
import { checkPort, chosenPort, openSandbox } from './sandbox.mjs';
import { externalServers, isUnprotected, writeSettings } from './settings.mjs';

const HTTPS_ONLY =
  'On other devices, browsers let it keep keys over HTTPS only: put a proxy with a certificate before it.';

const UNPROTECTED = 'Without HTTPS, anybody in a shared network may answer for these servers:';

export async function run() {
  const { HOST: host = '127.0.0.1' } = process.env;
  const place = { port: chosenPort(), host };
  const settings = writeSettings(process.env);
  // Reports a port or host that can't be used before the build, which takes a while.
  await checkPort(place);
  await buildWallet();
  const outside = externalServers(settings);
  const { url } = await openSandbox({ ...place, staticFolder: dist, outside });
  const isOnlyHere = /^(localhost|127\..*|::1)$/.test(host);
  const isAnywhere = ['0.0.0.0', '::'].includes(host);
  console.log(`Pelora runs at ${isOnlyHere || isAnywhere ? url : url.replace('localhost', host)}`);
  if (!isOnlyHere) console.log(HTTPS_ONLY);
  const unprotected = outside.services.filter(isUnprotected);
  if (unprotected.length > 0) console.log(`${UNPROTECTED} ${unprotected.join(', ')}`);
}
