import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { saveScreenshot, test } from './harness';
import { PIN, placeOf, restoreWallet } from './steps';

/**
 * Delays the wallet's script until the returned function is called. Takes effect when the page is loaded the next time.
 */
async function holdScript(page: Page) {
  const scripts = '**/index-*.js';
  let arrive = () => {};
  const isAllowed = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  await page.route(scripts, async (route) => {
    await isAllowed;
    await route.continue();
  });
  return arrive;
}

const placesOf = (page: Page, texts: string[]) =>
  Promise.all(texts.map((text) => placeOf(page.getByText(text, { exact: true }))));

/**
 * Taps a button of the splash, by its position. The splash is a static copy of the first screen, which the page shows
 * until the wallet's script is loaded, so Playwright can't click the button itself.
 */
async function tapDrawn(page: Page, button: string) {
  const { x, y } = await placeOf(page.locator(`#splash [data-testid=${button}]`));
  await page.mouse.click(x + 9, y + 9);
}

test("a new user can read and accept the privacy policy before the wallet's script is loaded, and nothing on the screen moves when it is", async ({
  openWallet,
}) => {
  const page = await openWallet();
  const texts = ['Privacy Policy', 'I have read and accept the terms', 'Continue'];
  const drawn = await placesOf(page, texts);

  await page.evaluate(() => localStorage.clear());
  const arrive = await holdScript(page);
  await page.reload({ waitUntil: 'commit' });
  await page.getByText('Privacy Policy').waitFor();
  expect(await page.locator('#root').textContent()).toBe('');
  expect(await placesOf(page, texts)).toEqual(drawn);
  await tapDrawn(page, 'privacy-policy-switch');
  arrive();
  await page.locator('#splash').waitFor({ state: 'detached' });
  expect(await placesOf(page, texts)).toEqual(drawn);
  await page.getByRole('switch', { checked: true }).waitFor();
});

test("the PIN pad appears before the wallet's script is loaded, and digits that are entered so early count", async ({
  openWallet,
}) => {
  const page = await openWallet();
  await restoreWallet(page);
  // Starts the wallet once with its PIN screen. Only after such a start does the page show the PIN screen as its
  // splash.
  await page.reload();
  await page.getByText('Enter your PIN').waitFor();
  const places = await Promise.all([...PIN].map((digit) => placeOf(page.getByTestId(`pin-pad-button-${digit}`))));
  /** Presses the mouse where the key was before the reload, without waiting until the key accepts touches. */
  const pressKey = async (index: number) => {
    const place = places[index];
    if (!place) throw new Error(`The PIN has no digit ${index}`);
    await page.mouse.move(place.x + 9, place.y + 9);
    await page.mouse.down();
  };

  const arrive = await holdScript(page);
  await page.reload({ waitUntil: 'commit' });
  await page.getByText('Enter your PIN').waitFor();
  expect(await page.locator('#root').textContent()).toBe('');
  await page.keyboard.type(PIN.slice(0, 2));
  await pressKey(2);
  await page.mouse.up();
  await pressKey(3);
  expect(await page.locator('#splash .typed').count()).toBe(4);
  arrive();
  await page.locator('#splash').waitFor({ state: 'detached' });
  await page.mouse.up();
  for (const index of [4, 5]) {
    await pressKey(index);
    await page.mouse.up();
  }
  await page.getByTestId('menu-home-button').waitFor();
});

test('the wallet opens although a font never loads and the first request for its script fails', async ({
  openWallet,
  errors,
}) => {
  const page = await openWallet();
  await page.route('**/*.woff2', () => {});
  await page.route('**/index-*.js', (route) => route.abort('connectionreset'), { times: 1 });
  await page.reload({ waitUntil: 'commit' });
  await page.getByRole('switch').click();
  await page.getByRole('switch', { checked: true }).waitFor();
  expect(errors.splice(0).filter((error) => !error.includes('CONNECTION_RESET'))).toEqual([]);
});

test('the wallet has a phone-sized frame in a large window, and fills a small one', async ({ openWallet }) => {
  const page = await openWallet({ width: 1280, height: 900 });
  const root = page.locator('#root');
  await root.locator('*').first().waitFor();
  expect(await root.boundingBox()).toMatchObject({ width: 430, x: 425 });
  await saveScreenshot(page, 'start');
  await page.setViewportSize({ width: 360, height: 640 });
  expect(await root.boundingBox()).toEqual({ x: 0, y: 0, width: 360, height: 640 });
});

test('the first screen loads only the scripts that it needs', async ({ openWallet }) => {
  const page = await openWallet();
  const kilobytes = await page.evaluate(() => {
    const awaited = [...document.querySelectorAll<HTMLScriptElement>('script[defer]')].map(({ src }) => src);
    const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const sizes = files.filter(({ name }) => awaited.includes(name)).map((file) => file.decodedBodySize / 1_000);
    return sizes.reduce((sum, size) => sum + size, 0);
  });
  expect(kilobytes).toBeGreaterThan(500);
  // If this fails, the first screen imports a later screen, or code that only a later screen needs. Load that with
  // `import()` where it is needed.
  expect(kilobytes).toBeLessThan(1_050);
});
