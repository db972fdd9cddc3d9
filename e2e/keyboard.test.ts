/** Tests that the wallet can be used with a keyboard alone and with a screen reader. */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { checkAccessibility, test } from './harness';
import { openBalance, openSend, PIN, restoreWallet, shown, WORDS } from './steps';

const RECEIVER = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';

/**
 * Playwright sends this function to the page as text, so it can't use variables from this module.
 */
const isFocused = (element: Element) => element === document.activeElement;

/** Presses Tab until the control with this name has the focus. */
async function tabTo(page: Page, role: 'button' | 'switch' | 'textbox', name: string | RegExp) {
  // Several controls may share a name, for instance when a dialog repeats the button that opened
  // it. The last visible one is taken. The exact match keeps "Restore" from finding "Restore
  // wallet".
  const control = page.getByRole(role, { name, exact: true }).filter({ visible: true }).last();
  // Tab skips disabled buttons, so pressing it too early would pass the control by.
  await expect.poll(() => control.isEnabled()).toBe(true);
  // Checks the focus before each press, so a control that already has it gets no press at all. The
  // limit of 20 ends the loop when the control can't be reached.
  for (let presses = 0; presses < 20 && !(await control.evaluate(isFocused)); presses++)
    await page.keyboard.press('Tab');
  // The loop ends silently either way. This check makes an unreachable control fail, with its name
  // in the message.
  expect(await control.evaluate(isFocused), String(name)).toBe(true);
}

test('a wallet can be restored with the keyboard alone', async ({ openWallet }) => {
  const page = await openWallet();
  const { keyboard } = page;
  await tabTo(page, 'switch', 'I have read and accept the terms');
  await keyboard.press('Space');
  await tabTo(page, 'button', 'Continue');
  await keyboard.press('Enter');
  await tabTo(page, 'button', 'Restore wallet');
  await keyboard.press('Enter');
  // Each wait makes sure that the next keys reach the new screen. No Tab precedes the typing, so
  // the PIN pad and the field for the words must accept keys without being selected first.
  await page.getByText('Choose a new PIN').waitFor();
  await keyboard.type(PIN);
  await page.getByText('Enter the PIN again').waitFor();
  await keyboard.type(PIN);
  await page.getByTestId('minemonic-input').waitFor();
  await keyboard.type(WORDS);

  const warning = page.getByRole('alertdialog');
  await tabTo(page, 'button', 'Restore');
  await keyboard.press('Enter');
  // The harmless button has the focus first, so a user who presses Enter once too often doesn't
  // confirm the warning.
  await expect.poll(() => warning.getByRole('button', { name: 'Cancel' }).evaluate(isFocused)).toBe(true);
  await keyboard.press('Escape');
  await warning.waitFor({ state: 'detached' });
  // There is no Tab before this Enter. It opens the warning again, because closing it gives the
  // focus back to "Restore". The next `tabTo` then finds the button of the same name inside the
  // warning.
  await keyboard.press('Enter');
  await tabTo(page, 'button', 'Restore');
  await keyboard.press('Enter');
  await page.getByText('Total balance').waitFor();
});

test('a payment can be made with the keyboard alone', async ({ openWallet, sandbox }) => {
  const page = await openWallet();
  const { keyboard } = page;
  await restoreWallet(page);
  await page.getByText('Total balance').waitFor();
  // A function, so that each call reads the current balance. The receiver may already own
  // something, therefore the test compares the difference.
  const received = () => sandbox.chains.balance('TRX', RECEIVER);
  const before = received();
  // The pattern fixes only the start of the name, so whatever follows the symbol in the row
  // doesn't matter.
  await tabTo(page, 'button', /^TRX/);
  await keyboard.press('Enter');
  await tabTo(page, 'button', 'SEND');
  await keyboard.press('Enter');
  await page.getByText('STEP 1/2').waitFor();
  // Typed without moving the focus, so the amount field must have it as soon as this step opens.
  await keyboard.type('12.5');
  await checkAccessibility(page, 'send-amount');
  await tabTo(page, 'button', 'Next');
  await keyboard.press('Enter');
  await tabTo(page, 'textbox', 'To');
  await keyboard.type(RECEIVER);
  await checkAccessibility(page, 'send-receiver');
  await tabTo(page, 'button', 'Send');
  await keyboard.press('Enter');
  await page.getByText('Will Receive').waitFor();
  await checkAccessibility(page, 'send-summary');
  await tabTo(page, 'button', 'Submit Transaction');
  await keyboard.press('Enter');
  await page.getByText('Enter your PIN').waitFor();
  await checkAccessibility(page, 'pin');
  await keyboard.type(PIN);
  await page.getByText('SUCCESS').waitFor();
  // TRX has six decimals: 12.5 × 1,000,000 = 12,500,000 of the smallest unit. The balance is a
  // bigint, so the comparison is exact.
  expect(received() - before).toBe(12_500_000n);
  await keyboard.press('Escape');
  await page.getByTestId('balance-content').waitFor();
  // After the payment, the focus returns to the button that started it.
  await expect.poll(() => page.getByTestId('balance-send-button').evaluate(isFocused)).toBe(true);
});

/**
 * Returns the controls for which a screen reader has no useful name: those without a name, and those whose name is
 * their test id.
 */
const findNameless = (page: Page) =>
  page.evaluate(() =>
    [...document.querySelectorAll<HTMLElement>('button, input, textarea, [role=switch], [role=tab], [role=radio]')]
      .filter((control) => control.checkVisibility({ visibilityProperty: true }))
      .filter((control) => {
        // Removes icons. They are characters of an icon font, from Unicode's private use area.
        const text = control.textContent.replace(/[\uE000-\uF8FF\s]/g, '');
        // An empty string counts as missing here. A button with only an icon has the text '' after
        // the replacement, so without a label or a placeholder it ends up in the result.
        const name = control.getAttribute('aria-label') || text || control.getAttribute('placeholder');
        return !name || name === control.dataset.testid;
      })
      .map(({ outerHTML }) => outerHTML.slice(0, 200)),
  );

test('every control has a name that a screen reader can read out', async ({ openWallet }) => {
  const page = await openWallet();
  await restoreWallet(page);
  await page.getByText('Total balance').waitFor();
  expect(await findNameless(page)).toEqual([]);
  await openBalance(page, 'BTC');
  await openSend(page);
  // `findNameless` looks once and only at visible controls, so the screen must be there before the
  // call.
  await shown(page, 'send-next-button').waitFor();
  expect(await findNameless(page)).toEqual([]);
  await page.goBack();
  for (const tab of ['News', 'Swap', 'Settings']) {
    await page.getByRole('tab', { name: tab, exact: true }).filter({ visible: true }).click();
    expect(await findNameless(page), tab).toEqual([]);
  }
});
