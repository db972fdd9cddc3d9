/**
 * Tests for biometrics instead of the PIN. In a browser, the PIN is protected by a passkey. Chromium's virtual
 * authenticator replaces the fingerprint sensor.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './harness';
import { ask, enter, onCard, openBrowser, outcome, siteAt } from './pages';
import { addFinger, press, restoreWallet, typePin } from './steps';

/**
 * Turns biometrics off in the settings. The wallet asks the user to confirm this, and the virtual fingerprint sensor
 * confirms it automatically.
 */
async function switchOff(page: Page) {
  await page.getByTestId('menu-settings-button').click();
  const setting = page.getByRole('switch', { name: 'Unlock with biometrics' });
  await setting.click();
  await expect.poll(() => setting.getAttribute('aria-checked')).toBe('false');
}

const home = (page: Page) => page.getByTestId('menu-home-button');
const fingerButton = (page: Page) => page.getByRole('button', { name: 'Unlock with biometrics' });

/** Reloads the wallet, checks that it doesn't ask for a fingerprint, and unlocks it with the PIN. */
async function openByPin(page: Page) {
  await page.reload();
  await page.getByText('Enter your PIN').waitFor();
  // Waits as long as the wallet would need to ask for the fingerprint.
  await page.waitForTimeout(800);
  expect(await home(page).count(), 'the wallet is locked').toBe(0);
  expect(await fingerButton(page).count(), 'biometrics are off').toBe(0);
  await typePin(page);
  await home(page).waitFor();
}

test('after biometrics are turned off, the wallet never asks for the finger at a later start', async ({
  openWallet,
}) => {
  const page = await openWallet();
  const { countUses } = await addFinger(page);
  const restored = restoreWallet(page);
  await press(page, 'Turn on');
  await restored;
  await page.reload();
  await home(page).waitFor();

  await switchOff(page);
  const before = await countUses();
  await openByPin(page);
  await openByPin(page);
  expect(await countUses()).toBe(before);
});

test('a finger confirms what a web page wants signed', async ({ openWallet, sandbox }) => {
  const page = await openWallet();
  const { countUses } = await addFinger(page);
  const restored = restoreWallet(page);
  await press(page, 'Turn on');
  await restored;
  await openBrowser(page);
  await enter(page, siteAt(sandbox, 'tidepool'));
  await ask(page, 'login');
  const before = await countUses();
  await onCard(page, 'confirm').click();
  // Going back immediately cancels the confirmation before the wallet asks for the fingerprint.
  await page.goBack();
  await page.waitForTimeout(1000);
  expect(await countUses()).toBe(before);
  expect(await onCard(page, 'site').count(), 'the card is still open').toBe(1);
  await onCard(page, 'confirm').click();
  expect(await outcome(page, 'login')).toContain('Logged in as T');
});

test('biometrics stay off if the sensor refuses the finger while they are being turned on', async ({ openWallet }) => {
  const page = await openWallet();
  const { setOwner } = await addFinger(page);
  const restored = restoreWallet(page);
  await page.getByRole('button', { name: 'Turn on', exact: true }).waitFor();
  await setOwner(false);
  await press(page, 'Turn on');
  await page.getByText('Access denied').waitFor();
  await press(page, 'OK');
  await restored;
  await setOwner(true);
  await openByPin(page);
});
