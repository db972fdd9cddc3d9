/** `npm run dev`: starts the wallet with hot reload, and the sandbox on the port after the wallet's. */
import { runExpo } from './build.mjs';
import { chosenPort, openSandbox } from './sandbox.mjs';
import { writeSettings } from './settings.mjs';

export async function run() {
  const port = chosenPort();
  const { url } = await openSandbox({ port: port + 1 });
  writeSettings({ ...process.env, SANDBOX_URL: url });
  const { code } = await runExpo(['start', '--localhost', '--port', String(port)], { stdio: 'inherit' });
  process.exit(code);
}
