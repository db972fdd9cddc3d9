/** `npm run dev`: starts the wallet with hot reload, and the sandbox on the port after the wallet's. */
import { runExpo } from './build.mjs';
import { chosenPort, openSandbox } from './sandbox.mjs';
import { writeSettings } from './settings.mjs';

export async function run() {
  const port = chosenPort();
  // The sandbox imports the settings, so they are written first.
  writeSettings({ ...process.env, SANDBOX_URL: `http://localhost:${port + 1}` });
  await openSandbox({ port: port + 1 });
  // The address in Expo's QR code is "localhost", which a phone resolves to itself.
  const env = { EXPO_NO_QR_CODE: '1' };
  const { code } = await runExpo(['start', '--localhost', '--port', String(port)], { env, stdio: 'inherit' });
  process.exit(code);
}
