/** What a user does in the wallet's browser: flows with web pages begin with these. */
import type { Page } from 'playwright-core';
import type { Sandbox } from '../sandbox';
import { siteUrl } from '../sandbox/sites/names';
import { judge } from './harness';
import { pressUntil, typePin } from './steps';

/** One of the sandbox's sites. */
export const siteAt = ({ url }: Sandbox, name: string, path = '/') => siteUrl(url, name) + path;

/** The page that the browser shows. */
export const site = (page: Page) => page.frameLocator('iframe');

export async function openBrowser(page: Page) {
  await page.getByTestId('menu-browser-button').click();
  await page.getByTestId('browser-header-url-input').waitFor();
  // A screen takes no taps that were meant for the one before.
  await page.waitForTimeout(300);
  await judge(page, 'browser');
}

/** Typed into the address field; until the page before is gone. */
export async function enter(page: Page, address: string) {
  const field = page.getByTestId('browser-header-url-input-IsEditing');
  await pressUntil(page.getByTestId('browser-header-url-input'), field);
  await field.fill(address);
  // The page before stays for a moment.
  await page.locator('iframe').evaluateAll(([before]) => before?.setAttribute('data-left', ''));
  await page.keyboard.press('Enter');
  await page.locator('iframe[data-left]').waitFor({ state: 'detached' });
}

/** Presses a button of the page that asks the wallet for something. */
export const ask = (page: Page, id: string) => site(page).locator(`#${id}`).click();

/** What came of it, once that is known. */
export async function outcome(page: Page, id: string) {
  const output = site(page).locator(`output[for="${id}"]`).filter({ hasNotText: 'Waiting' }).filter({ hasText: /./ });
  return (await output.textContent()) ?? '';
}

export const onCard = (page: Page, field: string) => page.getByTestId(`sign-${field}`).filter({ visible: true });

export async function reject(page: Page) {
  await onCard(page, 'reject').click();
  await onCard(page, 'site').waitFor({ state: 'detached' });
}

export async function confirm(page: Page) {
  await onCard(page, 'confirm').click();
  await typePin(page);
}

/** From the browser's footer, under whatever page is open. */
export async function chooseAccount(page: Page, coin: 'TRX' | 'ETH') {
  await page.getByTestId('browser-footer-change-account-btn').click();
  await page.getByText(coin, { exact: true }).filter({ visible: true }).first().click();
  await page.getByTestId('select-account-0').filter({ visible: true }).click();
}
