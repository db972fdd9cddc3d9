/** How long the browser needs until the wallet's first text stands there, against a page with nothing but a text. */
import { cpSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type Browser, chromium } from 'playwright-core';
import { startSandbox } from '../sandbox/index.ts';
import { buildWallet, dist, runExpo } from '../scripts/build.mjs';
import { provideChromium } from '../scripts/chromium.mjs';
import { writeSettings } from '../scripts/settings.mjs';

const ROUNDS = 15;

const EMPTY_APP = `
import { registerRootComponent } from 'expo';
import { Text } from 'react-native';
registerRootComponent(() => <Text>Pelora</Text>);
`;

/** The same framework, bundler and page around it. */
async function buildEmptyApp() {
  const root = fileURLToPath(new URL('..', import.meta.url));
  const folder = mkdtempSync(join(tmpdir(), 'pelora-empty-'));
  for (const name of ['public', 'babel.config.cjs', 'metro.config.cjs']) {
    cpSync(join(root, name), join(folder, name), { recursive: true });
  }
  symlinkSync(join(root, 'node_modules'), join(folder, 'node_modules'), 'junction');
  writeFileSync(join(folder, 'index.tsx'), EMPTY_APP);
  writeFileSync(join(folder, 'package.json'), '{ "name": "empty", "version": "1.0.0", "main": "index.tsx" }');
  writeFileSync(join(folder, 'app.json'), '{ "expo": { "name": "Empty", "platforms": ["web"] } }');
  const { code, output } = await runExpo(['export', folder, '--platform', 'web'], { env: { CI: '1' } });
  if (code !== 0) throw new Error(output);
  return folder;
}

/** Milliseconds from the request to the first frame with text, with nothing in the browser's cache. */
async function timeToText(browser: Browser, url: string) {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  await page.goto(url, { waitUntil: 'commit' });
  const time = await page.waitForFunction(
    () => document.getElementById('root')?.textContent.trim() && performance.now(),
    undefined,
    { polling: 'raf' },
  );
  const milliseconds = Number(await time.jsonValue());
  await page.close();
  return milliseconds;
}

const median = (values: number[]) => values.toSorted((a, b) => a - b)[values.length >> 1] as number;

writeSettings();
await buildWallet();
const emptyApp = await buildEmptyApp();
const wallet = await startSandbox({ staticFolder: dist });
const empty = await startSandbox({ staticFolder: join(emptyApp, 'dist') });
const browser = await chromium.launch({ executablePath: provideChromium() });

const times = { wallet: [] as number[], empty: [] as number[] };
for (let round = 0; round < ROUNDS; round++) {
  times.empty.push(await timeToText(browser, empty.url));
  times.wallet.push(await timeToText(browser, wallet.url));
}
await Promise.all([browser.close(), wallet.close(), empty.close()]);
rmSync(emptyApp, { recursive: true });

const [own, bare] = [median(times.wallet), median(times.empty)];
console.log(
  `First text: ${own.toFixed(0)} ms, empty page ${bare.toFixed(0)} ms, ${(own / bare).toFixed(2)} times (aim 1.5)`,
);
