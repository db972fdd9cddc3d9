/** What a user does over and over: flows begin with these. */
import type { Page } from 'playwright-core';

export const PIN = '482913';
/** Words that everybody knows; their accounts hold the sandbox's starting coins. */
export const WORDS = `${'abandon '.repeat(11)}about`;

export async function typePin(page: Page, pin = PIN) {
  for (const digit of pin) await page.getByTestId(`pin-pad-button-${digit}`).click();
}

export const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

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

/** From the first start to the open wallet. */
export async function restoreWallet(page: Page, words = WORDS) {
  await acceptPolicy(page);
  await press(page, 'Restore wallet');
  await choosePin(page);
  await page.getByTestId('minemonic-input').fill(words);
  await press(page, 'Restore');
  await page.getByRole('alertdialog').getByText('Restore', { exact: true }).click();
  await page.getByTestId('menu-home-button').waitFor();
}
