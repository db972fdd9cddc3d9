/** Once for all files: the browser is there, and the wallet is built. */
import { buildWallet } from '../scripts/build.mjs';
import { provideChromium } from '../scripts/chromium.mjs';

export default async function prepare() {
  provideChromium();
  await buildWallet();
}
