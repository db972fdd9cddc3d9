/** The PIN on return: after a while away it stands before everything. */
import { expect } from 'vitest';
import { goAway, typePin } from './steps';
import { test } from './wallet';

test('the lock stands before whatever was open, for the keyboard too, and leaves it as it was', async ({ page }) => {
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
