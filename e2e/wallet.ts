/**
 * Test fixtures for flows that don't need their own storage: all tests of a file share one wallet, which is restored
 * before the first test. Each test begins on the home screen.
 *
 *     import { test } from './wallet';
 *
 *     test('shows the balance', async ({ page, sandbox }) => {
 *       await page.getByText('BTC').click();
 *     });
 *
 * `errors` works as in harness.ts: a test that causes errors on purpose checks the list and empties it.
 */
import type { Page } from 'playwright-core';
import { test as base, openContext } from './harness';
import { restoreWallet, shown, typePin } from './steps';

const hasSucceeded = (step: Promise<void>) =>
  step.then(
    () => true,
    () => false,
  );

/**
 * Opens the home screen, whatever screen the previous test left open. Reloads the wallet if the home button doesn't lead
 * there.
 */
async function goHome(page: Page) {
  const home = page.getByTestId('menu-home-button');
  const portfolio = shown(page, 'home-add-account-icon');
  // The first press may lead to a balance that is still open on the home tab. Then the second press closes it.
  for (let presses = 0; presses < 3 && (await home.isVisible()); presses++) {
    if (!(await hasSucceeded(home.click({ timeout: 1000 })))) break;
    if (await hasSucceeded(portfolio.waitFor({ timeout: 500 }))) return;
  }
  await page.reload();
  await typePin(page);
  await home.waitFor();
}

export const test = base
  .extend('wallet', { scope: 'file' }, async ({ browser, sandbox }, { onCleanup }) => {
    const errors: string[] = [];
    const context = await openContext(browser, sandbox, errors);
    onCleanup(() => context.close());
    const page = await context.newPage();
    await page.goto('/');
    await restoreWallet(page);
    return { page, errors };
  })
  .extend('errors', async ({ wallet }) => wallet.errors)
  .extend('page', async ({ wallet: { page, errors }, sandbox }, { onCleanup }) => {
    onCleanup(() => {
      sandbox.release();
      const found = errors.splice(0);
      if (found.length) throw new Error(`The page reported errors:\n${found.join('\n')}`);
    });
    await goHome(page);
    return page;
  });
