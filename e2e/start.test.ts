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
