/** What a user does over and over: flows begin with these. */
import type { Locator, Page } from 'playwright-core';

export const PIN = '482913';
/** Words that everybody knows; their accounts hold the sandbox's starting coins. */
export const WORDS = `${'abandon '.repeat(11)}about`;

export async function typePin(page: Page, pin = PIN) {
  for (const digit of pin) await page.getByTestId(`pin-pad-button-${digit}`).filter({ visible: true }).click();
}

export const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

/** What moves may be missed, as by a finger: then one presses again. Only for what a second press can't harm. */
export async function pressUntil(button: Locator, result: Locator) {
  const isThere = () =>
    result.waitFor({ timeout: 3000 }).then(
      () => true,
      () => false,
    );
  for (let count = 1; count < 5; count++) {
    // By now the result may cover it.
    await button.click({ timeout: 3000 }).catch(() => {});
    if (await isThere()) return;
  }
  throw new Error(`Pressed again and again, without ${result}`);
}

export async function acceptPolicy(page: Page) {
  await page.getByRole('switch').click();
  await press(page, 'Continue');
}

/** The PIN of a new wallet, typed twice. */
export async function choosePin(page: Page) {
  await page.getByText('Choose a new PIN').waitFor();
  await typePin(page);
  await page.getByText('Enter the PIN again').waitFor();
  await typePin(page);
}

/** From the welcome screen to the open wallet. */
export async function restoreFromWords(page: Page, words = WORDS) {
  await press(page, 'Restore wallet');
  await choosePin(page);
  await page.getByTestId('minemonic-input').fill(words);
  await press(page, 'Restore');
  await page.getByRole('alertdialog').getByText('Restore', { exact: true }).click();
  await page.getByTestId('menu-home-button').waitFor();
}

/** From the first start to the open wallet. */
export async function restoreWallet(page: Page, words = WORDS) {
  await acceptPolicy(page);
  await restoreFromWords(page, words);
}

/** An address as it stands where one decides whom to pay. */
export const inGroups = (address: string) => address.match(/.{1,4}/g)?.join(' ') ?? '';

/** The user looks at something else for a while. */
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

/** A finger that the browser knows; `setOwner` with false makes it a stranger's. */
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
