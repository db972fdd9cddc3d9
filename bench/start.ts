/**
 * Measures how long a browser needs to show the first text of the wallet, or the PIN screen at later starts. Compares
 * that with a page that contains only one text. Also measures when the wallet replaces the static copy of its first
 * screen, which is part of the page, and the time from the last digit of the PIN to the home screen.
 */
import { cpSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type Browser, chromium, type Page } from 'playwright-core';
import { restoreWallet } from '../e2e/steps.ts';
import { startSandbox } from '../sandbox/index.ts';
import { buildWallet, dist, runExpo } from '../scripts/build.mjs';
import { provideChromium } from '../scripts/chromium.mjs';
import { median, PHONE, timeToHome } from './parts/measures.ts';

const ROUNDS = 15;
/**
 * Milliseconds that the wallet waits after the last digit of the PIN before it checks the PIN, so that the user can
 * correct the digit.
 */
const PAUSE = 500;

const EMPTY_APP = `
import { registerRootComponent } from 'expo';
import { Text } from 'react-native';
registerRootComponent(() => <Text>Pelora</Text>);
`;

/** Builds an app that shows only one text, with the same framework, bundler and surrounding page as the wallet. */
async function buildEmptyApp() {
  const root = fileURLToPath(new URL('..', import.meta.url));
  const folder = mkdtempSync(join(tmpdir(), 'pelora-empty-'));
  for (const name of ['public', 'babel.config.cjs']) cpSync(join(root, name), join(folder, name), { recursive: true });
  symlinkSync(join(root, 'node_modules'), join(folder, 'node_modules'), 'junction');
  writeFileSync(join(folder, 'index.tsx'), EMPTY_APP);
  writeFileSync(join(folder, 'package.json'), '{ "name": "empty", "version": "1.0.0", "main": "index.tsx" }');
  writeFileSync(join(folder, 'app.json'), '{ "expo": { "name": "Empty", "platforms": ["web"] } }');
  const { code, output } = await runExpo(['export', folder, '--platform', 'web'], { env: { CI: '1' } });
  if (code !== 0) throw new Error(output);
  return folder;
}

interface Start {
  /** Milliseconds from the request to the first frame with text. */
  text: number;
  /** Milliseconds from the request to the first frame in which a tap is registered, even if it takes effect later. */
  press: number;
  /**
   * Milliseconds from the request to the frame in which the wallet has replaced the static copy of its first screen.
   */
  ready: number;
}

async function start(page: Page, url: string): Promise<Start> {
  await page.goto(url, { waitUntil: 'commit' });
  const times = await page.waitForFunction(
    () => {
      const page = window as { firstText?: number; firstPress?: number };
      const splash = document.getElementById('splash') as (HTMLElement & { taken?: string[] }) | null;
      const isDrawn = document.getElementById('root')?.textContent.trim();
      if (isDrawn || splash?.textContent.trim()) page.firstText ??= performance.now();
      const isReady = isDrawn && !splash;
      if (isReady || splash?.taken) page.firstPress ??= performance.now();
      const { firstText: text, firstPress: press } = page;
      return isReady && text && press && { text, press, ready: performance.now() };
    },
    undefined,
    { polling: 'raf' },
  );
  return (await times.jsonValue()) as Start;
}

/** Measures a start with an empty browser cache. */
async function startFirst(browser: Browser, url: string) {
  const page = await browser.newPage(PHONE);
  const times = await start(page, url);
  await page.close();
  return times;
}

await buildWallet();
const emptyApp = await buildEmptyApp();
const wallet = await startSandbox({ staticFolder: dist });
const empty = await startSandbox({ staticFolder: join(emptyApp, 'dist') });
const browser = await chromium.launch({ executablePath: provideChromium() });

const first = { wallet: [] as Start[], empty: [] as Start[] };
for (let round = 0; round < ROUNDS; round++) {
  first.empty.push(await startFirst(browser, empty.url));
  first.wallet.push(await startFirst(browser, wallet.url));
}

const walletPage = await browser.newPage(PHONE);
const emptyPage = await browser.newPage(PHONE);
await walletPage.goto(wallet.url);
await restoreWallet(walletPage);
const later = { wallet: [] as Start[], empty: [] as Start[] };
const unlock: number[] = [];
for (let round = 0; round < ROUNDS; round++) {
  await emptyPage.bringToFront();
  later.empty.push(await start(emptyPage, empty.url));
  await walletPage.bringToFront();
  later.wallet.push(await start(walletPage, wallet.url));
  unlock.push(await timeToHome(walletPage));
}
await Promise.all([browser.close(), wallet.close(), empty.close()]);
rmSync(emptyApp, { recursive: true });

function report(title: string, times: typeof first, what: keyof Start, aim: number) {
  const own = median(times.wallet.map((start) => start[what]));
  const bare = median(times.empty.map((start) => start[what]));
  const ready = median(times.wallet.map((time) => time.ready));
  console.log(
    `${title}: ${own.toFixed(0)} ms, empty page ${bare.toFixed(0)} ms, ${(own / bare).toFixed(2)} times (aim ${aim}); taken over by the wallet after ${ready.toFixed(0)} ms`,
  );
}
report('First text', first, 'text', 1.5);
report('First press that counts', first, 'press', 1.5);
report('Lock screen, at a later start', later, 'text', 1.2);
const home = median(unlock);
console.log(
  `From the last digit to the home screen: ${home.toFixed(0)} ms, ${(home / PAUSE).toFixed(2)} times the pause for a slip (aim 1.5)`,
);
