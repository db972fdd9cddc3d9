/**
 * For flows that need no storage of their own: the tests of a file share one wallet, restored before the first of them.
 * Each begins on the home screen.
 *
 *     import { test } from './wallet';
 *
 *     test('shows the balance', async ({ page, sandbox }) => {
 *       await page.getByText('BTC').click();
 *     });
 *
 * `errors` is the harness's: a test that provokes one looks at them and empties them.
 */
import type { Page } from 'playwright-core';
import { test as base, openContext } from './harness';
import { restoreWallet, typePin } from './steps';

/** Also out of whatever screen the test before left. */
async function goHome(page: Page) {
  const home = page.getByTestId('menu-home-button');
  const press = () =>
    home.click({ timeout: 1000 }).then(
      () => true,
      () => false,
    );
  if ((await home.isVisible()) && (await press())) return;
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
