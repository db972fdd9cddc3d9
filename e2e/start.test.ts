import { expect } from 'vitest';
import { saveScreenshot, test } from './harness';

test('the wallet stands in a phone-sized frame, in a small window and in a large one', async ({ openWallet }) => {
  const page = await openWallet({ width: 1280, height: 900 });
  const root = page.locator('#root');
  await root.locator('*').first().waitFor();
  expect(await root.boundingBox()).toMatchObject({ width: 430, x: 425 });
  await saveScreenshot(page, 'start');
  await page.setViewportSize({ width: 360, height: 640 });
  expect(await root.boundingBox()).toEqual({ x: 0, y: 0, width: 360, height: 640 });
});

test('the first screen waits for its own part of the program only', async ({ openWallet }) => {
  const page = await openWallet();
  const kilobytes = await page.evaluate(() => {
    const awaited = [...document.querySelectorAll<HTMLScriptElement>('script[defer]')].map(({ src }) => src);
    const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const sizes = files.filter(({ name }) => awaited.includes(name)).map((file) => file.decodedBodySize / 1_000);
    return sizes.reduce((sum, size) => sum + size, 0);
  });
  expect(kilobytes).toBeGreaterThan(500);
  // More of it means that something imports a later screen, or what only such a one needs: `import()` it there.
  expect(kilobytes).toBeLessThan(1_050);
});
