/** Steps that many flows share, such as entering the PIN and restoring a wallet. */
import type { Locator, Page } from 'playwright-core';

export const PIN = '482913';
/** A well-known mnemonic for tests. The sandbox gives its accounts some coins to start with. */
export const WORDS = `${'abandon '.repeat(11)}about`;

export async function typePin(page: Page, pin = PIN) {
  for (const digit of pin) await page.getByTestId(`pin-pad-button-${digit}`).filter({ visible: true }).click();
}

export const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

/**
 * Presses the button, up to four times, until `result` appears. A press can miss a button that is moving. Only for
 * buttons where a second press does no harm.
 */
export async function pressUntil(button: Locator, result: Locator) {
  const isThere = () =>
    result.waitFor({ timeout: 3000 }).then(
      () => true,
      () => false,
    );
  for (let count = 1; count < 5; count++) {
    // The click fails if the result already covers the button.
    await button.click({ timeout: 3000 }).catch(() => {});
    if (await isThere()) return;
  }
  throw new Error(`Pressed again and again, without ${result}`);
}

export async function acceptPolicy(page: Page) {
  await page.getByRole('switch').click();
  await press(page, 'Continue');
}

/** Enters the PIN of a new wallet, and repeats it. */
export async function choosePin(page: Page) {
  await page.getByText('Choose a new PIN').waitFor();
  await typePin(page);
  await page.getByText('Enter the PIN again').waitFor();
  await typePin(page);
}

/** Restores a wallet, from the welcome screen to the home screen. */
export async function restoreFromWords(page: Page, words = WORDS) {
  await press(page, 'Restore wallet');
  await choosePin(page);
  await page.getByTestId('minemonic-input').fill(words);
  await press(page, 'Restore');
  await page.getByRole('alertdialog').getByText('Restore', { exact: true }).click();
  await page.getByTestId('menu-home-button').waitFor();
}

/** Restores a wallet, from the first start to the home screen. */
export async function restoreWallet(page: Page, words = WORDS) {
  await acceptPolicy(page);
  await restoreFromWords(page, words);
}

/** Formats an address as the payment screens show it: in groups of four characters. */
export const inGroups = (address: string) => address.match(/.{1,4}/g)?.join(' ') ?? '';

/**
 * Simulates that the user leaves the wallet for some seconds: hides the page, and shows it again with its clock moved
 * forward.
 */
export const goAway = (page: Page, seconds: number) =>
  page.evaluate((milliseconds) => {
    const { now } = Date;
    for (const state of ['hidden', 'visible']) {
      Object.defineProperty(document, 'visibilityState', { value: state, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
      Date.now = () => now() + milliseconds;
    }
    Date.now = now;
  }, seconds * 1000);

/**
 * Adds a virtual fingerprint sensor to the browser. The sensor accepts every touch as the owner's until
 * `setOwner(false)` is called. From then on it refuses every touch, as if a stranger used it.
 */
export async function addFinger(page: Page) {
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('WebAuthn.enable');
  const finger = { protocol: 'ctap2', transport: 'internal', hasResidentKey: true, hasUserVerification: true } as const;
  const { authenticatorId } = await devTools.send('WebAuthn.addVirtualAuthenticator', {
    options: { ...finger, hasPrf: true, isUserVerified: true },
  });
  return {
    setOwner: (isUserVerified: boolean) =>
      devTools.send('WebAuthn.setUserVerified', { authenticatorId, isUserVerified }),
    countUses: async () => {
      const { credentials } = await devTools.send('WebAuthn.getCredentials', { authenticatorId });
      return credentials.reduce((sum, { signCount }) => sum + signCount, 0);
    },
  };
}
