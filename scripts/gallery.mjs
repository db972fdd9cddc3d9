/** `npm run gallery`: the page of all widgets, with hot reload, in the place of the wallet. */
import { runExpo } from './build.mjs';
import { chosenPort } from './sandbox.mjs';
import { writeSettings } from './settings.mjs';

export async function run() {
  const port = String(chosenPort(8630));
  writeSettings();
  const env = { START: 'ui/gallery/Gallery.tsx' };
  const { code } = await runExpo(['start', '--localhost', '--port', port], { env, stdio: 'inherit' });
  process.exit(code);
}
