/**
 * Tests that a screen which fails, or whose script can't be fetched, shows an error message while the rest of the
 * wallet stays usable.
 */
import { expect } from 'vitest';
import { Reply } from '../sandbox/types';
import { APPEARANCES, saveScreenshot, test } from './harness';
import { press, restoreWallet, typePin } from './steps';

test.for(APPEARANCES)(
  'an unexpected reply breaks only one screen, %o',
  async (appearance, { openWallet, sandbox, errors }) => {
    const page = await openWallet(appearance);
    await restoreWallet(page);
    await page.getByTestId('menu-settings-button').click();
    // The request succeeds, but `code` is an object instead of a text. React throws when it has to
    // render an object, which makes the screen fail.
    sandbox.steer('/referral', new Reply(200, { code: { a: 1 } }));
    await page.getByTestId('settings-referral-button').click();
    const failure = page.getByRole('alert').getByText('Something went wrong on this screen.');
    await failure.waitFor();
    await saveScreenshot(page, `screen-failed-${appearance.theme}`);

    await press(page, 'Back');
    await page.getByTestId('settings-about-button').waitFor();
    // The bad reply is still in force, so opening the screen again fails again. "Try again" can
    // work only after `release`.
    await page.getByTestId('settings-referral-button').click();
    await failure.waitFor();
    sandbox.release();
    await press(page, 'Try again');
    await page.getByText('Your invite code').waitFor();
    // `splice(0)` also empties the shared list of errors. Anything but the expected React error
    // fails the test.
    expect(errors.splice(0).filter((error) => !error.includes('Minified React error'))).toEqual([]);
  },
);

test("a part of the wallet that couldn't be loaded is loaded when the network is back", async ({
  openWallet,
  errors,
}) => {
  const page = await openWallet();
  await restoreWallet(page);
  const rest = '**/wallet-*.js';
  // Blocks just the scripts whose names match, so the page itself and the PIN pad still load after
  // the restart.
  await page.route(rest, (route) => route.abort('internetdisconnected'));
  await page.reload();
  await typePin(page);
  await page.getByText(/could not be loaded. Please check your connection/).waitFor();
  await saveScreenshot(page, 'wallet-not-loaded');
  await press(page, 'Try again');
  // The block is lifted before the PIN is typed again, so that the scripts can be fetched this
  // time.
  await page.unroute(rest);
  await typePin(page);
  await page.getByTestId('menu-home-button').waitFor();
  expect(errors.splice(0).filter((error) => !error.includes('ERR_INTERNET_DISCONNECTED'))).toEqual([]);
});
