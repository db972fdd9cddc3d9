/**
 * Measures how smoothly a list of thousands of tokens scrolls after a quick swipe, on a processor that is slowed down
 * four times. Compares the number of frames with that of a page that doesn't change while it scrolls. The two pages are
 * measured in turn, so that the ratio holds on any machine.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { startSandbox } from '../sandbox/index.ts';
import { runExpo } from '../scripts/build.mjs';
import { provideChromium } from '../scripts/chromium.mjs';
import { writeSettings } from '../scripts/settings.mjs';

const FLINGS = 8;
/** Speed at the start of the swipe, in pixels per second. Typical of a phone, like the next value. */
const SPEED = 2500;
/** Time in which the speed falls to about a third, in seconds. */
const FRICTION = 0.325;
const FRAME = 1000 / 60;

writeSettings();
const folder = mkdtempSync(join(tmpdir(), 'pelora-list-'));
const { code, output } = await runExpo(['export', '--platform', 'web', '--output-dir', folder], {
  env: { CI: '1', START: 'ui/gallery/Gallery.tsx' },
});
if (code !== 0) throw new Error(output);
const server = await startSandbox({ staticFolder: folder });
const browser = await chromium.launch({ executablePath: provideChromium() });

/** Returns a function that scrolls the page with one swipe and returns the number of frames. */
async function openPage(name: string) {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  await page.goto(`${server.url}/#${name}/dark`);
  await page.getByText('LongList').waitFor();
  await page.mouse.move(195, 600);
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  return async () => {
    await page.bringToFront();
    const frames = page.evaluate(async () => {
      const end = performance.now() + 1000;
      let count = 0;
      while ((await new Promise(requestAnimationFrame)) < end) count++;
      return count;
    });
    const start = performance.now();
    // Sends the movements without waiting for the browser, as a finger does.
    const moves: Promise<void>[] = [];
    let done = 0;
    for (let time = 0; time < 1000; time = performance.now() - start) {
      const way = SPEED * FRICTION * (1 - Math.exp(-time / 1000 / FRICTION));
      moves.push(page.mouse.wheel(0, way - done));
      done = way;
      await new Promise((resolve) => setTimeout(resolve, FRAME));
    }
    await Promise.all(moves);
    return frames;
  };
}

const flingList = await openPage('LongList');
const flingPage = await openPage('Colors');
const frames = { list: 0, page: 0 };
for (let fling = 0; fling < FLINGS; fling++) {
  frames.list += await flingList();
  frames.page += await flingPage();
}
await Promise.all([browser.close(), server.close()]);
rmSync(folder, { recursive: true });

console.log(
  `Frames of a fling through 5000 token rows: ${((100 * frames.list) / frames.page).toFixed()} % of a ready page's (aim 90)`,
);
