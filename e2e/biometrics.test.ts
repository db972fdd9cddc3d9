/** The PIN that only the owner's finger brings back: a passkey with a secret, as Chromium's virtual authenticator has it. */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './harness';
import { ask, enter, onCard, openBrowser, outcome, siteAt } from './pages';
import { addFinger, press, restoreWallet, typePin } from './steps';

/** The finger itself stands in for the PIN that is asked. */
async function switchOff(page: Page) {
  await page.getByTestId('menu-settings-button').click();
  const setting = page.getByRole('switch', { name: 'Unlock with biometrics' });
  await setting.click();
  await expect.poll(() => setting.getAttribute('aria-checked')).toBe('false');
}

const home = (page: Page) => page.getByTestId('menu-home-button');
const fingerButton = (page: Page) => page.getByRole('button', { name: 'Unlock with biometrics' });

/** Starts the wallet anew, gives it the time to ask for the finger, and opens it by the PIN. */
async function openByPin(page: Page) {
  await page.reload();
  await page.getByText('Enter your PIN').waitFor();
  await page.waitForTimeout(800);
  expect([await home(page).count(), await fingerButton(page).count()]).toEqual([0, 0]);
  await typePin(page);
  await home(page).waitFor();
}

test('once switched off, the finger is not asked for at any later start', async ({ openWallet }) => {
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

test('a finger confirms what a page wants signed', async ({ openWallet, sandbox }) => {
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
  // Whoever turns back at once is asked for nothing.
  await page.goBack();
  await page.waitForTimeout(1000);
  expect([await countUses(), await onCard(page, 'site').count()]).toEqual([before, 1]);
  await onCard(page, 'confirm').click();
  expect(await outcome(page, 'login')).toContain('Logged in as T');
});

test('a finger that is refused when it is to be turned on leaves the PIN alone', async ({ openWallet }) => {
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
