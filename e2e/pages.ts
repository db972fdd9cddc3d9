/** Shared steps for tests with web pages: using the wallet's browser and its confirmation card. */
import type { Page } from 'playwright-core';
import type { Sandbox } from '../sandbox';
import { siteUrl } from '../sandbox/sites/names';
import { checkAccessibility } from './harness';
import { pressUntil, shown, shownText, typePin } from './steps';

/** Returns the URL of a page on one of the sandbox's sites. */
export const siteAt = ({ url }: Sandbox, name: string, path = '/') => siteUrl(url, name) + path;

/** The web page that the wallet's browser shows. */
export const site = (page: Page) => page.frameLocator('iframe');

export async function openBrowser(page: Page) {
  await page.getByTestId('menu-browser-button').click();
  await page.getByTestId('browser-header-url-input').waitFor();
  await checkAccessibility(page, 'browser');
}

/** Opens a URL through the browser's address field. Resolves when the previous page is gone. */
export async function enter(page: Page, address: string) {
  const field = page.getByTestId('browser-header-url-input-IsEditing');
  await pressUntil(page.getByTestId('browser-header-url-input'), field);
  await field.fill(address);
  // Marks the frame of the previous page, which stays for a moment, so that the test can wait until it is removed.
  await page.locator('iframe').evaluateAll(([before]) => before?.setAttribute('data-left', ''));
  await page.keyboard.press('Enter');
  await page.locator('iframe[data-left]').waitFor({ state: 'detached' });
}

/** Presses the button `id` of the web page, which sends a request to the wallet. */
export const ask = (page: Page, id: string) => site(page).locator(`#${id}`).click();

/** Waits for the result of the request that the button `id` sent. Returns the result as the web page shows it. */
export async function outcome(page: Page, id: string) {
  const output = site(page).locator(`output[for="${id}"]`).filter({ hasNotText: 'Waiting' }).filter({ hasText: /./ });
  return (await output.textContent()) ?? '';
}

export const onCard = (page: Page, field: string) => shown(page, `sign-${field}`);

/** Refuses a request. Resolves when its card is gone, even if the page has already sent the next request. */
export async function reject(page: Page) {
  const button = await onCard(page, 'reject').elementHandle();
  await button?.click();
  await button?.waitForElementState('hidden');
}

export async function confirm(page: Page) {
  await onCard(page, 'confirm').click();
  await typePin(page);
}

/** Chooses the first account of a coin in the browser's footer. */
export async function chooseAccount(page: Page, coin: 'TRX' | 'ETH') {
  await page.getByTestId('browser-footer-change-account-btn').click();
  await shownText(page, coin).first().click();
  await shown(page, 'select-account-0').click();
}
