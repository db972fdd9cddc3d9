/** `npm start`: builds the wallet and serves it together with the sandbox on one port. */
import { buildWallet, dist } from './build.mjs';
import { checkPort, chosenPort, openSandbox } from './sandbox.mjs';
import { externalServers, isUnprotected, writeSettings } from './settings.mjs';

const HTTPS_ONLY =
  'Browsers on other devices store keys only with HTTPS: put a proxy with a certificate in front of the wallet.';

const UNPROTECTED = 'These servers are used without HTTPS, so anybody in a shared network could impersonate them:';

export async function run() {
  const { HOST: host = '127.0.0.1' } = process.env;
  const place = { port: chosenPort(), host };
  const settings = writeSettings(process.env);
  // Checks the port and the host before the build, so that the user doesn't wait for the build only to see an error.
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
