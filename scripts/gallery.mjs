/** `npm run gallery`: shows all widgets instead of the wallet, with hot reload. */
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
