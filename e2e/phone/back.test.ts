/** Tests for Android's back key. */
import { expect } from 'vitest';
import { test } from './harness';

test('the back key closes the topmost screen, and leaves the app when only the home screen is open', async ({
  openWallet,
}) => {
  const phone = await openWallet('android');
  await phone.press('TRX');
  await phone.see('balance-send-button');
  await phone.press('balance-send-button');
  await phone.see('send-next-button');
  phone.back();
  await phone.seeNoMore('send-next-button');
  phone.back();
  await phone.seeNoMore('balance-send-button');
  // Two presses have closed two screens, so the app must not have been left yet. The third press
  // finds only the home screen, and `exits` is read directly after it, without waiting.
  expect(phone.device.exits).toBe(0);
  phone.back();
  expect(phone.device.exits).toBe(1);
});
