/** Steps that many flows share, such as entering the PIN and restoring a wallet. */
import type { Locator, Page } from 'playwright-core';

export const PIN = '482913';
/** A well-known mnemonic for tests. The sandbox gives its accounts some coins to start with. */
export const WORDS = `${'abandon '.repeat(11)}about`;

/** Finds elements by their test id. Leaves out hidden ones, because the screens of other tabs contain the same ids. */
export const shown = (page: Page, testID: string) => page.getByTestId(testID).filter({ visible: true });

/** Finds the visible elements with exactly this text, or with one that matches the pattern. */
export const shownText = (page: Page, text: string | RegExp) =>
  page.getByText(text, { exact: true }).filter({ visible: true });

/** Waits until a text is visible. */
export const see = (page: Page, text: string | RegExp) => shownText(page, text).first().waitFor();

/** Returns the position and size of an element, as soon as it is visible. */
export async function placeOf(element: Locator) {
  await element.waitFor();
  const place = await element.boundingBox();
  if (!place) throw new Error(`${element} has no place on the screen`);
  return place;
}

/** Enters the PIN by pressing the keys of the PIN pad. */
export async function typePin(page: Page, pin = PIN) {
  for (const digit of pin) await shown(page, `pin-pad-button-${digit}`).click();
}

/**
 * Waits until the wallet asks for the PIN, and enters it with the keyboard. For screens with a keypad of their own, whose
 * keys have the same test ids as those of the PIN pad. Fails if two PIN pads are open.
 */
export async function confirmWithPin(page: Page, pin = PIN) {
  await shownText(page, 'Enter your PIN').waitFor();
  await page.keyboard.type(pin);
}

/** Enters a wrong PIN, and waits until the wallet has refused it. */
export async function enterWrongPin(page: Page) {
  await confirmWithPin(page, '000000');
  await see(page, 'Wrong PIN. Try again.');
}

/**
 * Waits for the result of a payment or another operation, and closes it, because waiting until it closes automatically
 * would take longer.
 */
export async function closeResult(page: Page, result = 'SUCCESS') {
  await see(page, result);
  await page.goBack();
  await page.getByText(result, { exact: true }).waitFor({ state: 'detached' });
}

/** Presses the back button in the header of the topmost screen. */
export const pressBack = (page: Page) => shown(page, 'navigation-header-back-button').last().click();

/** Opens the balance of a coin or token. Must be called on the home screen. */
export const openBalance = (page: Page, name: string) => shownText(page, name).first().click();

/** Begins a transfer from the open balance. */
export async function openSend(page: Page) {
  await shown(page, 'balance-send-button').click();
  await shown(page, 'container-key-pad').waitFor();
}

/** Begins a transfer from the open balance, and enters its amount. */
export async function enterAmount(page: Page, amount: string) {
  await openSend(page);
  await page.keyboard.type(amount);
  await shown(page, 'send-next-button').click();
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
