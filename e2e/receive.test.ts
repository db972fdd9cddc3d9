/**
 * Tests for passing an address from the receiver to the payer. The receiver's wallet shows, copies and shares its
 * address. The payer's wallet scans the address, or finds it by a contact's name.
 */
import type { Page } from 'playwright-core';
import { decodeQR } from 'qr/decode.js';
import { expect, onTestFinished } from 'vitest';
import { holdBeforeCamera } from './camera';
import { checkAccessibility, PERMISSIONS } from './harness';
import { confirmWithPin, enterAmount, inGroups, openBalance, press, see } from './steps';
import { test } from './wallet';

/**
 * The address is written without the prefix `bitcoincash:`, and the QR code, the clipboard and the
 * shared picture must contain it in just this form.
 */
const BITCOIN_CASH = 'qqyx49mu0kkn9ftfj6hje6g2wfer34yfnq5tahq3q6';
const LANDLORD = 'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq';

/** Returns the text of the QR code in a PNG picture. */
async function readCode(page: Page, png: Buffer) {
  // `decodeQR` needs plain pixels, so the browser is used to unpack the PNG. Only simple values
  // can pass between the test and the page, which is why the picture goes in as base64 and its
  // pixels come back as base64.
  const { width, height, pixels } = await page.evaluate(async (png) => {
    const picture = await createImageBitmap(await (await fetch(`data:image/png;base64,${png}`)).blob());
    const { width, height } = picture;
    const canvas = new OffscreenCanvas(width, height).getContext('2d');
    if (!canvas) throw new Error('The browser has no canvas');
    canvas.drawImage(picture, 0, 0);
    // The reader turns the bytes into a data URL, and everything up to the comma is cut off below.
    // There are four bytes per pixel, so a picture of 100 by 50 pixels gives 20,000 bytes.
    const reader = new FileReader();
    reader.readAsDataURL(new Blob([canvas.getImageData(0, 0, width, height).data]));
    await new Promise((resolve) => reader.addEventListener('load', resolve));
    return { width, height, pixels: String(reader.result).replace(/.*,/, '') };
  }, png.toString('base64'));
  return decodeQR({ width, height, data: Buffer.from(pixels, 'base64') });
}

test.for([
  ['BTC', 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu'],
  ['BCH', BITCOIN_CASH],
] as const)('the address for %s is shown as a QR code, copied and shared', async ([coin, address], { page }) => {
  await openBalance(page, coin);
  await page.getByTestId('balance-receive-button').click();
  await page.getByRole('img', { name: address }).waitFor();
  // The code is read from a picture of the whole screen, as a payer's camera would see it, so it
  // must also be large and clear enough to be found there.
  expect(await readCode(page, await page.screenshot())).toBe(address);
  await checkAccessibility(page, 'receive');

  await page.getByTestId('receive-copy-button').click();
  await page.getByText('Copied to clipboard!').waitFor();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(address);

  // Presses Share while the message "Copied to clipboard!" is still visible, because the message must not cover the
  // button.
  const share = page.getByRole('button', { name: 'Share', exact: true }).click({ timeout: 1000 });
  // The click has been started but not awaited, so that the wait for the download begins before
  // the click can cause it. Both are awaited together, and the first result is the file.
  const [file] = await Promise.all([page.waitForEvent('download'), share]);
  expect(await readCode(page, Buffer.concat(await (await file.createReadStream()).toArray()))).toBe(address);
  await page.goBack();
});

async function openRecipientStep(page: Page, coin: string) {
  await openBalance(page, coin);
  await enterAmount(page, '0.01');
}

async function scan(page: Page, text: string) {
  // The camera reads the test's picture only when it opens. So the camera of an earlier scan must be closed first.
  await page.locator('video').waitFor({ state: 'detached' });
  holdBeforeCamera(text);
  await page.getByTestId('qrcode-button').click();
}

test("a scanned address becomes the recipient, but a code with more than an address doesn't", async ({ page }) => {
  await openRecipientStep(page, 'BTC');
  await scan(page, `bitcoin:${LANDLORD}?amount=1`);
  // The next scan has the same code without `?amount=1` and is accepted. So it is the amount that
  // makes this one invalid, and not the prefix `bitcoin:`.
  await page.getByText('Public address is invalid.').waitFor();
  await scan(page, `bitcoin:${LANDLORD}`);
  await see(page, inGroups(LANDLORD));
  await page.getByTestId('send-next-button').click();
  await see(page, 'Transaction');
  // The address is checked again on the last screen before signing, because that is where the
  // payer compares it.
  await see(page, inGroups(LANDLORD));
});

test('a recipient is saved as a contact and found by name', async ({ page }) => {
  await openRecipientStep(page, 'BTC');
  await page.getByTestId('send-to-text-input').fill(LANDLORD);
  await page.getByTestId('contact-send-toggle').click();
  await page.getByTestId('send-contact-name-input').getByRole('textbox').fill('Ana Lima');
  await page.keyboard.press('Enter');
  await confirmWithPin(page);
  await page.getByTestId('send-to-text-input').getByText('Ana Lima').waitFor();
  // The field is emptied first, so that the name below can only come from the search.
  await press(page, 'Clear');
  // The text is in capitals and starts in the middle of the name, so the search must ignore case
  // and look at more than the beginning.
  await page.getByTestId('send-to-text-input').fill('@LIM');
  await page.getByRole('button', { name: 'Ana Lima' }).click();
  await page.getByTestId('send-to-text-input').getByText('Ana Lima').waitFor();
});

test('without permission for the camera, the scanner says so, and going back leads to the recipient', async ({
  page,
}) => {
  const context = page.context();
  // This is registered before the permissions are taken away, so they are given back even if the
  // test fails.
  onTestFinished(() => context.grantPermissions(PERMISSIONS));
  await context.clearPermissions();
  // Clearing removes all permissions, not just the one for the camera, so reading the clipboard is
  // allowed again.
  await context.grantPermissions(['clipboard-read']);
  await openRecipientStep(page, 'BTC');
  await scan(page, LANDLORD);
  await page.getByText('Camera not authorized').waitFor();
  await page.goBack();
  await page.getByText('Camera not authorized').waitFor({ state: 'detached' });
  // Filling the field works only if the recipient step is really there again, so this line is the
  // check that going back led to it.
  await page.getByTestId('send-to-text-input').fill(LANDLORD);
});
