/**
 * Compares a wallet after five years of use with one that was just restored, on a processor that is slowed down four
 * times. Measures the longest time in which the page doesn't react to taps while it starts, the time from the PIN to
 * the home screen, and the time until the account picker is open. The two wallets are measured in turn, so that the
 * ratios hold on any machine.
 */
import { loadavg } from 'node:os';
import { type Browser, chromium, type Page } from 'playwright-core';
import { restoreWallet } from '../e2e/steps.ts';
import { startSandbox } from '../sandbox/index.ts';
import { buildWallet, dist } from '../scripts/build.mjs';
import { provideChromium } from '../scripts/chromium.mjs';
import { addYears } from './parts/heavyWallet.ts';
import { median, PHONE, timeToHome } from './parts/measures.ts';

const ROUNDS = 7;
/** Milliseconds in which the wallet finishes its background work after a start, or after a screen was opened. */
const QUIET_TIME = 5_000;

interface Times {
  block: number;
  home: number;
  picker: number;
}

async function openWallet(browser: Browser, url: string) {
  const context = await browser.newContext(PHONE);
  const page = await context.newPage();
  await page.goto(url);
  await restoreWallet(page);
  await page.waitForTimeout(QUIET_TIME);
  const devTools = await context.newCDPSession(page);
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  return page;
}

/**
 * Loads the page, and returns the duration of the longest task until the PIN screen is ready, in milliseconds. The page
 * doesn't react to taps during a task.
 */
async function timeBlock(page: Page, url: string): Promise<number> {
  await page.goto(url, { waitUntil: 'commit' });
  await page.locator('#splash').waitFor({ state: 'detached' });
  return page.evaluate(async () => {
    const tasks: number[] = [];
    const observer = new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) tasks.push(duration);
    });
    observer.observe({ type: 'longtask', buffered: true });
    await new Promise((resolve) => setTimeout(resolve, 500));
    // Browsers report only tasks of 50 milliseconds or more, so the longest task took up to 50 milliseconds if none is
    // reported.
    return Math.max(50, ...tasks);
  });
}

async function timePicker(page: Page): Promise<number> {
  await page.getByText('TRX', { exact: true }).first().click();
  await page.getByTestId('balance-family-select').waitFor();
  await page.waitForTimeout(QUIET_TIME);
  return page.evaluate(async () => {
    const start = performance.now();
    document.querySelector<HTMLElement>('[data-testid=balance-family-select]')?.click();
    while (!document.querySelector('[data-testid=select-account-0]')) await new Promise(requestAnimationFrame);
    await new Promise(requestAnimationFrame);
    return performance.now() - start;
  });
}

async function measure(page: Page, url: string): Promise<Times> {
  await page.bringToFront();
  const block = await timeBlock(page, url);
  const home = await timeToHome(page);
  await page.waitForTimeout(QUIET_TIME);
  return { block, home, picker: await timePicker(page) };
}

await buildWallet();
const server = await startSandbox({ staticFolder: dist });
const browser = await chromium.launch({ executablePath: provideChromium() });
const light = await openWallet(browser, server.url);
const heavy = await openWallet(browser, server.url);
await addYears(heavy);
const times = { light: [] as Times[], heavy: [] as Times[] };
for (let round = 0; round < ROUNDS; round++) {
  times.light.push(await measure(light, server.url));
  times.heavy.push(await measure(heavy, server.url));
}
await Promise.all([browser.close(), server.close()]);

const LINES = [
  ['block', 'longest block of a start', 3],
  ['home', 'last digit to home', 1.5],
  ['picker', 'account picker', 1.5],
] as const;
const figures = LINES.map(([name, title, aim]) => {
  const old = median(times.heavy.map((one) => one[name]));
  const fresh = median(times.light.map((one) => one[name]));
  return `${title} ${old.toFixed(0)} ms, ${(old / fresh).toFixed(2)} times (aim ${aim})`;
});
console.log(`After five years, against a new wallet: ${figures.join('; ')}; load ${loadavg()[0]?.toFixed(1)}`);
