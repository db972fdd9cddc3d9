/**
 * Tests for the settings: theme, currency, language, lock and biometrics, the backup of words and private keys, and
 * erasing the wallet.
 */
import { computeAddress } from 'ethers';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { Reply } from '../sandbox/types';
import { checkAccessibility, test } from './harness';
import { enter, openBrowser, site, siteAt } from './pages';
import { addFinger, goAway, press, restoreFromWords, restoreWallet, typePin, WORDS } from './steps';

const OTHER_WORDS = 'legal winner thank year wave sausage worth useful legal winner thank yellow';
/** The ETH address that belongs to `WORDS`. */
const ETHER = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';
/** The ETH address that belongs to `OTHER_WORDS`. */
const OTHER_ETHER = '0x58A57ed9d8d624cBD12e2C467D34787555bB1b25';

const openSettings = (page: Page) => page.getByTestId('menu-settings-button').click();

/**
 * The reload locks the wallet, so the PIN is needed before the settings can be opened again.
 */
async function restart(page: Page) {
  await page.reload();
  await typePin(page);
  await openSettings(page);
}

/** Confirms a change after which the wallet restarts automatically. */
async function confirmRestart(page: Page) {
  // Starts waiting for the load before the press. If it waited afterwards, a quick restart could
  // be missed, and the test would hang.
  await Promise.all([page.waitForEvent('load'), press(page, 'OK')]);
  await typePin(page);
  await openSettings(page);
}

test('theme, currency and language are changed and survive a restart', async ({ openWallet }) => {
  const page = await openWallet();
  await restoreWallet(page);
  await openSettings(page);
  await checkAccessibility(page, 'settings');
  // Finds the title in English and in Portuguese, because the colour is read again after the
  // language has changed.
  const titleColor = () => page.getByText(/^(Settings|Ajustes)$/).evaluate((title) => getComputedStyle(title).color);
  const darkTitle = await titleColor();
  await page.getByRole('switch', { name: 'Light theme' }).click();
  await confirmRestart(page);
  expect(await titleColor()).not.toBe(darkTitle);

  await page.getByTestId('settings-currency-button').click();
  await press(page, 'EUR');
  await press(page, 'OK');
  // The currency changes without a restart, so the home screen must show the euro sign right away.
  await page.getByTestId('menu-home-button').click();
  await page.getByText('€').first().waitFor();
  await openSettings(page);

  await page.getByTestId('settings-language-button').click();
  await press(page, 'Português');
  await confirmRestart(page);
  await page.getByText('Ajustes', { exact: true }).waitFor();
  expect(await page.getByTestId('settings-language-button').innerText()).toContain('Português');
  expect(await page.getByTestId('settings-currency-button').innerText()).toContain('EUR');
  expect(await page.getByRole('switch', { name: 'Tema claro' }).getAttribute('aria-checked')).toBe('true');

  await page.getByTestId('settings-about-button').click();
  const version = page.getByText('v4.1.9-1.5.20-1.3.3');
  await checkAccessibility(page, 'about');
  await page.getByRole('link', { name: 'Tavrin' }).click();
  await site(page).getByText('A site outside the wallet').waitFor();
  await page.goBack();
  await version.click({ clickCount: 5 });
  // The sixth click on the version reloads the page, so the wait for the load starts together with
  // it. By then, the versions from the label are in the clipboard as JSON.
  await Promise.all([page.waitForEvent('load'), version.click()]);
  expect(JSON.parse(await page.evaluate(() => navigator.clipboard.readText()))).toEqual({
    peloraVersion: '4.1.9',
    coreVersion: '1.5.20',
    browserVersion: '1.3.3',
    oneSignalId: '',
  });
  await typePin(page);
  await openSettings(page);
  // The sixth click has also brought back the dark theme that the wallet started with.
  expect(await titleColor()).toBe(darkTitle);
});

/** Opens the screen with the secrets of a coin's main account. Must be called on the settings screen. */
async function openBackup(page: Page, coin: string) {
  // The path to the secrets: the PIN, a warning that has to be accepted with a switch, a second
  // confirmation, and then the choice of the coin and its account.
  await page.getByTestId('settings-backup-wallet-button').click();
  await typePin(page);
  await page.getByTestId('security-ok-button').waitFor();
  await checkAccessibility(page, 'backup-warning');
  // Limits the search to visible switches, because the settings screen has switches of its own
  // that may still be in the page.
  await page.getByRole('switch').filter({ visible: true }).click();
  await page.getByTestId('security-ok-button').click();
  await press(page, 'I understand');
  await checkAccessibility(page, 'backup-accounts');
  await page.getByRole('radio', { name: coin }).click();
  await page.getByRole('button', { name: `${coin} Main Account` }).click();
}

/**
 * Goes back two screens. Waits between the two steps, because two steps back at the same moment would leave the
 * wallet's page.
 */
async function leaveBackup(page: Page) {
  await page.goBack();
  await page.getByRole('radio', { name: 'ETH' }).waitFor();
  await page.goBack();
}

/** Copies the secret that a tab shows, and returns it. */
async function readSecret(page: Page, tab: string) {
  const readClipboard = () => page.evaluate(() => navigator.clipboard.readText());
  // Empties the clipboard, so that the poll below waits for this copy and can't return the secret
  // of an earlier tab.
  await page.evaluate(() => navigator.clipboard.writeText(''));
  await page.getByRole('tab', { name: tab }).click();
  await page.getByTestId('backup-copy-button').click();
  await expect.poll(readClipboard).not.toBe('');
  const secret = await readClipboard();
  // The copied text must be the same as the one on the screen.
  await page.getByText(secret, { exact: true }).waitFor();
  await checkAccessibility(page, `backup-${tab}`);
  return secret;
}

test('the secrets can be backed up, and after the wallet is erased another one can be restored', async ({
  openWallet,
  sandbox,
  errors,
}) => {
  const page = await openWallet();
  await restoreWallet(page);
  await openSettings(page);
  await openBackup(page, 'ETH');
  // The key is shown without the prefix 0x, which `computeAddress` needs. Calculating the address
  // from the key proves that it is the key of these words, without a private key in the test.
  expect(computeAddress(`0x${await readSecret(page, 'Private key')}`)).toBe(ETHER);
  expect(await readSecret(page, '12 words')).toBe(WORDS);
  await leaveBackup(page);
  await openBrowser(page);
  // Leaves an entry in the browser's history. The end of the test checks that erasing the wallet
  // has removed it too.
  await enter(page, siteAt(sandbox, 'news'));
  await site(page).getByText('The Daily Block').waitFor();
  for (const _ of ['start page', 'wallet']) await page.getByTestId('browser-footer-go-home-btn').click();
  await page.getByTestId('menu-settings-button').click();

  await page.getByTestId('settings-reset-wallet-button').click();
  // Cancelling must leave the wallet in place, so the button can be pressed a second time.
  await press(page, 'Cancel');
  await page.getByTestId('settings-reset-wallet-button').click();
  await press(page, 'Erase');
  await page.getByText('Enter your PIN').waitFor();
  // The wallet must be erased even if the back end for notifications can't be reached.
  sandbox.steer('/push', new Reply(503));
  await typePin(page);
  await page.getByText('Welcome to Pelora').waitFor();
  expect(errors.splice(0).filter((error) => !error.includes('/push/'))).toEqual([]);
  sandbox.release();

  await restoreFromWords(page, OTHER_WORDS);
  await openSettings(page);
  await openBackup(page, 'ETH');
  // The other address shows that the keys come from the new words and that nothing of the first
  // wallet is used.
  expect(computeAddress(`0x${await readSecret(page, 'Private key')}`)).toBe(OTHER_ETHER);
  await leaveBackup(page);
  await openBrowser(page);
  await page.getByText('History', { exact: true }).click();
  await page.getByText("You don't have any history yet.").waitFor();
});

test('the lock and biometrics are changed only with the PIN, and stay off after a restart', async ({ openWallet }) => {
  const page = await openWallet();
  const { countUses } = await addFinger(page);
  // Not awaited yet, because the restoring stops at the question about biometrics. The press below
  // answers it, and only then can the promise resolve. The finger must have been added before, or
  // there would be nothing to turn on.
  const restored = restoreWallet(page);
  await press(page, 'Turn on');
  await restored;
  await openSettings(page);
  const lock = page.getByRole('switch', { name: 'Lock on return' });
  const finger = page.getByRole('switch', { name: 'Unlock with biometrics' });
  const states = async () => ({
    lock: await lock.getAttribute('aria-checked'),
    finger: await finger.getAttribute('aria-checked'),
  });
  await expect.poll(states).toEqual({ lock: 'true', finger: 'true' });

  // Until biometrics are turned off, the wallet accepts the fingerprint instead of the PIN.
  await lock.click();
  await expect.poll(states).toEqual({ lock: 'false', finger: 'true' });
  await finger.click();
  await expect.poll(states).toEqual({ lock: 'false', finger: 'false' });
  // Counted after the last permitted use of the finger. The same number further down proves that
  // the wallet didn't ask for it while biometrics were off, not even after a restart or a lock.
  const before = await countUses();
  await restart(page);
  expect(await states()).toEqual({ lock: 'false', finger: 'false' });
  // With the lock off, no PIN is typed on return, and the switch must be usable at once.
  await goAway(page, 60);

  await lock.click();
  await page.getByText('Enter your PIN').waitFor();
  // Going back instead of entering the PIN must leave both switches unchanged.
  await page.goBack();
  await page.getByText('Enter your PIN').waitFor({ state: 'detached' });
  expect(await states()).toEqual({ lock: 'false', finger: 'false' });
  await lock.click();
  await typePin(page);
  await expect.poll(states).toEqual({ lock: 'true', finger: 'false' });
  await goAway(page, 60);
  // The lock is on again, so the wallet asks on return, and it takes the PIN because biometrics
  // are still off.
  await typePin(page);
  expect(await countUses()).toBe(before);

  await finger.click();
  await typePin(page);
  await expect.poll(states).toEqual({ lock: 'true', finger: 'true' });
});
