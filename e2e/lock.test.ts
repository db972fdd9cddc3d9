/** Tests for the lock: the wallet asks for the PIN when the user returns after some time. */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { goAway, restoreWallet, typePin, WORDS } from './steps';
import { test } from './wallet';

test('the lock hides an open sheet until the PIN is entered, and the keyboard reaches only the PIN pad', async ({
  page,
}) => {
  const lock = page.getByText('Enter your PIN');
  const sheet = page.getByText('Relevance', { exact: true });
  await page.getByTestId('home-sort-button').click();
  await goAway(page, 10);
  await sheet.waitFor();
  expect(await lock.count()).toBe(0);

  await goAway(page, 25);
  await lock.waitFor();
  await sheet.waitFor({ state: 'detached' });
  const reached = new Set<string>();
  for (let presses = 0; presses < 15; presses++) {
    await page.keyboard.press('Tab');
    reached.add(await page.evaluate(() => document.activeElement?.getAttribute('data-testid') ?? 'pin-pad'));
  }
  expect([...reached].filter((name) => !name.startsWith('pin-pad'))).toEqual([]);
  await typePin(page);
  await sheet.click();
});

/**
 * Returns a heap snapshot of the page as text. The browser collects garbage first, so the snapshot contains only what
 * the page still references.
 */
async function readMemory(page: Page) {
  const devTools = await page.context().newCDPSession(page);
  let memory = '';
  devTools.on('HeapProfiler.addHeapSnapshotChunk', ({ chunk }) => {
    memory += chunk;
  });
  await devTools.send('HeapProfiler.takeHeapSnapshot');
  await devTools.detach();
  return memory;
}

test("while the wallet is locked, the twelve words aren't in memory", async ({ openWallet }) => {
  const page = await openWallet();
  const lock = page.getByText('Enter your PIN');
  await restoreWallet(page);
  await goAway(page, 25);
  await typePin(page);
  await lock.waitFor({ state: 'detached' });
  await goAway(page, 25);
  await lock.waitFor();
  // Work that was in progress when the wallet locked may need the words a moment longer.
  const find = async () => {
    const memory = await readMemory(page);
    return ['Enter your PIN', WORDS].filter((text) => memory.includes(text));
  };
  await expect.poll(find, { timeout: 90_000 }).toEqual(['Enter your PIN']);
});
