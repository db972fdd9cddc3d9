/**
 * Tests for the camera, the microphone, photos and the clipboard, which the wallet may only use if the user allows it.
 */
import { expect } from 'vitest';
import type { Device } from './device';
import { SYSTEMS, test } from './harness';
import { walk } from './steps';

const SHOP = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';

/**
 * Returns the requests for the camera and the microphone. The wallet also asks for notifications some seconds after it
 * was unlocked, which may be at any point of a test.
 */
const recordingRequests = ({ asked }: Device) => asked.filter((what) => what === 'camera' || what === 'microphone');

test.for(SYSTEMS)(
  'if the user has refused the camera, the scanner leads to the settings of %s',
  async (os, { openWallet }) => {
    const phone = await openWallet(os);
    const { device } = phone;
    device.permissionAnswers.set('camera', 'never_ask_again');
    // The key `1` enters an amount, since the scanner is reached only from the step after
    // `send-next-button`.
    await walk(phone, ['TRX', 'balance-send-button', 'pin-pad-button-1', 'send-next-button', 'qrcode-button']);
    await walk(phone, [() => phone.see('Camera not authorized'), 'Open settings']);
    expect(device.passedToApps).toEqual(['settings']);
    // Stands for the user changing the permission in the settings. `push` returns the new length,
    // which is at least 1, so `clear` runs too and removes the `never_ask_again` set above.
    // Without that, the refusal would still hold when `scan` needs the camera.
    await phone.goAway(5, () => device.asked.push('camera') && device.permissionAnswers.clear());
    await phone.scan(SHOP);
    await phone.see('send-next-button');
  },
);

test("the browser requests Android's camera permission once each time it is opened, and again only if the user wants that", async ({
  openWallet,
}) => {
  const phone = await openWallet('android');
  const { device } = phone;
  device.permissionAnswers.set('camera', 'denied');
  await phone.press('menu-browser-button');
  await phone.answer('Request again');
  await phone.answer('Cancel');
  // One request comes from opening the browser and one from `Request again`. `Cancel` adds none.
  expect(recordingRequests(device)).toEqual(['camera', 'camera']);
  await walk(phone, ['browser-footer-change-account-btn', 'navigation-header-back-button', 'Exchanges', 'Tidepool']);
  // Waits for the page first, so that a request made while it loads would still be counted below.
  await expect.poll(() => phone.webPage()).toBeTruthy();
  // Still the same two requests: going to the accounts and back, and then opening a site, has not
  // asked a third time.
  expect(recordingRequests(device)).toHaveLength(2);
  expect(device.alerts).toEqual([]);
});

test.for(SYSTEMS)('the picture of an address can be saved on %s', async (os, { openWallet }) => {
  const phone = await openWallet(os);
  await walk(phone, ['TRX', 'balance-receive-button', 'receive-share-button']);
  // On an iPhone the share sheet is a system window, and no touch reaches the app until it is
  // closed. On Android it doesn't block the app, so there is nothing to leave.
  if (os === 'ios') await phone.leaveSheet('Save Image');
  await phone.press('receive-copy-button');
});

// On Android, the wallet doesn't request the permission for the microphone, so a page can't record sound.
test.for([
  ['video: true, audio: true', 'recorded', 'ios', ['camera', 'microphone']],
  ['video: true', 'recorded', 'android', ['camera']],
  ['video: true, audio: true', 'refused', 'android', ['camera']],
] as const)(
  'a page requests to record { %s }, with the result "%s" on %s',
  async ([wanted, becomes, os, asked], { openWallet }) => {
    const phone = await openWallet(os);
    await walk(phone, ['menu-browser-button', 'Exchanges', 'Tidepool']);
    await expect.poll(() => phone.webPage()).toBeTruthy();
    // Runs in the page's own window, so the request takes the path of a real site's request.
    const recording = phone.webPage()?.defaultView?.eval(`navigator.mediaDevices.getUserMedia({ ${wanted} })`);
    // Turns both results into words. A refusal rejects the promise, which would otherwise end the
    // test before the comparison with the table.
    const outcome = await recording.then(
      () => 'recorded',
      () => 'refused',
    );
    expect(outcome).toBe(becomes);
    // The order counts as well. In the last row Android asks for the camera, although the
    // recording as a whole is refused.
    expect(recordingRequests(phone.device)).toEqual(asked);
  },
);

test.for(SYSTEMS)(
  'a copied link is read from the clipboard only when the user chooses it on %s',
  async (os, { openWallet }) => {
    const phone = await openWallet(os);
    const { device } = phone;
    device.clipboard = 'http://tidepool.localhost/';
    await walk(phone, ['menu-browser-button', 'browser-header-url-input', () => phone.see('Clipboard link')]);
    // Checked while the suggestion is already visible, which shows that offering the link doesn't
    // need the clipboard's text.
    expect(device.asked).not.toContain('paste');
    await phone.press('Clipboard link');
    await expect.poll(() => phone.webPage()?.querySelector('#login')).toBeTruthy();
  },
);
