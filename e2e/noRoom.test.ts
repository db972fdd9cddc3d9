/** Tests for a browser whose storage is full. */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { saveScreenshot, test } from './harness';
import { acceptPolicy, choosePin, press, typePin, WORDS } from './steps';

/**
 * Makes every write to the storage fail, as if the storage were full, until the page is reloaded or `isFull` is false.
 * A real quota would take effect too late for a test.
 */
const setFull = (page: Page, isFull: boolean) =>
  page.evaluate((isRefused) => {
    const page = globalThis as { put?: IDBObjectStore['put'] };
    page.put ??= IDBObjectStore.prototype.put;
    IDBObjectStore.prototype.put = isRefused
      ? () => {
          throw new DOMException('No room', 'QuotaExceededError');
        }
      : page.put;
  }, isFull);

test('with a full storage, a restore fails with a message and works later, and an open wallet stays usable', async ({
  openWallet,
}) => {
  const page = await openWallet();
  const alert = page.getByRole('alertdialog');
  let told = 0;
  // The warning appears at the first write that fails. The test can't predict when that is, so this handler closes the
  // warning whenever it appears.
  await page.addLocatorHandler(alert.getByText('Your changes are not being saved'), async () => {
    told++;
    await saveScreenshot(page, 'no-room');
    await alert.getByText('OK', { exact: true }).click();
  });
  async function restore() {
    await press(page, 'Restore');
    await alert.getByText('Restore', { exact: true }).click();
  }
  await acceptPolicy(page);
  await press(page, 'Restore wallet');
  await choosePin(page);
  await page.getByTestId('minemonic-input').fill(WORDS);
  await setFull(page, true);
  await restore();
  await alert.filter({ hasText: 'could not be saved on this device' }).getByText('OK', { exact: true }).click();
  await setFull(page, false);
  await restore();
  await page.getByTestId('menu-home-button').waitFor();

  told = 0;
  await setFull(page, true);
  await press(page, 'Hide amounts');
  await press(page, 'Show amounts');
  await press(page, 'Hide amounts');
  await page.getByText('TRX', { exact: true }).first().click();
  await page.getByTestId('balance-send-button').click();
  expect(told).toBe(1);
  await setFull(page, false);
  await page.waitForTimeout(4_000);
  await page.reload();
  await typePin(page);
  await page.getByRole('button', { name: 'Show amounts' }).waitFor();
});
