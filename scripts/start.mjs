/** `npm start`: the built wallet and the sandbox on one port. */
import { buildWallet, dist } from './build.mjs';
import { checkPlace, chosenPort, openSandbox } from './sandbox.mjs';
import { outsideOf, writeSettings } from './settings.mjs';

const HTTPS_ONLY =
  'On other devices, browsers let it keep keys over HTTPS only: put a proxy with a certificate before it.';

export async function run() {
  const { HOST: host = '127.0.0.1' } = process.env;
  const place = { port: chosenPort(), host };
  const settings = writeSettings(process.env);
  // The build takes a while: what is wrong with the place is told before.
  await checkPlace(place);
  await buildWallet();
  const { url } = await openSandbox({ ...place, staticFolder: dist, outside: outsideOf(settings) });
  const isOnlyHere = /^(localhost|127\..*|::1)$/.test(host);
  const isAnywhere = ['0.0.0.0', '::'].includes(host);
  console.log(`Pelora runs at ${isOnlyHere || isAnywhere ? url : url.replace('localhost', host)}`);
  if (!isOnlyHere) console.log(HTTPS_ONLY);
}
