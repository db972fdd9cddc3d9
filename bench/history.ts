/**
 * Measures how long a browser needs to show the first page of a long history, compared with a history that has only
 * that page. The two are measured in turn, so that the ratio holds on any machine.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { startSandbox } from '../sandbox/index.ts';
import { runExpo } from '../scripts/build.mjs';
import { provideChromium } from '../scripts/chromium.mjs';
import { writeSettings } from '../scripts/settings.mjs';
import { median } from './parts/measures.ts';

/** Number of transactions in the long history. */
const LONG = 10_000;
/** Number of transactions in the short history, which fits on its first page. */
const SHORT = 20;
const ROUNDS = 25;
const FRAME = 1000 / 60;

declare const fill: (transactions: number) => void;
declare const showHistory: () => Promise<number>;

writeSettings();
const folder = mkdtempSync(join(tmpdir(), 'pelora-history-'));
const { code, output } = await runExpo(['export', '--platform', 'web', '--output-dir', folder], {
  env: { CI: '1', START: 'bench/historyPage.tsx' },
});
if (code !== 0) throw new Error(output);
const server = await startSandbox({ staticFolder: folder });
const browser = await chromium.launch({ executablePath: provideChromium() });

/** Returns a function that restarts the wallet and measures how long the history takes to appear. */
async function openHistory(transactions: number) {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  await page.goto(server.url);
  const isReady = () => page.waitForFunction(() => 'showHistory' in globalThis);
  await isReady();
  await page.evaluate((count) => fill(count), transactions);
  return async () => {
    await page.bringToFront();
    await page.reload();
    await isReady();
    return page.evaluate(() => showHistory());
  };
}

const measureLong = await openHistory(LONG);
const measureShort = await openHistory(SHORT);
const times = { long: [] as number[], short: [] as number[] };
for (let round = 0; round < ROUNDS; round++) {
  times.long.push(await measureLong());
  times.short.push(await measureShort());
}
await Promise.all([browser.close(), server.close()]);
rmSync(folder, { recursive: true });

const long = median(times.long);
const short = median(times.short);
console.log(
  `First page of ${LONG} transactions: ${(long / FRAME).toFixed(1)} frames (aim 2), of ${SHORT}: ${(short / FRAME).toFixed(1)}, ${(long / short).toFixed(2)} times (aim 1.5)`,
);
