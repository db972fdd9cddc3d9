/** Tests for what the wallet lets the screen reader announce automatically, for users who can't see the screen. */
import { expect } from 'vitest';
import { PIN } from '../steps';
import { SYSTEMS, test } from './harness';
import { last, textOf } from './screen/seen';
import { acceptPolicy, choosePin, typePin, walk } from './steps';

/**
 * Must be the address of the opened wallet, because the test expects it to be refused as the
 * owner's address.
 */
const OWN = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
const SHOP = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
/**
 * Must differ from PIN, and have six digits too, so that TYPED describes the typing of either.
 */
const OTHER_PIN = '135790';

const ASKED = 'Enter your PIN';
const REFUSED = 'Wrong PIN. Try again.';
/**
 * One announcement for each digit, from "1 of 6 digits" to "6 of 6 digits". It tells the position,
 * not the digit.
 */
const TYPED = [...PIN].map((_, index) => `${index + 1} of 6 digits`);

test.for(SYSTEMS)('the screen reader announces each step of a payment on %s', async (os, { openWallet, sandbox }) => {
  const phone = await openWallet(os);
  const { device } = phone;
  // Empties the list while reading it, so each check covers only what was announced since the
  // previous call.
  const heard = () => device.announced.splice(0);
  heard();
  phone.restart();
  await typePin(phone, OTHER_PIN);
  await phone.see(REFUSED);
  await typePin(phone);
  await phone.see('home-title');
  expect(heard()).toEqual([ASKED, ...TYPED, REFUSED, ...TYPED]);

  await walk(phone, ['TRX', 'balance-receive-button', 'receive-copy-button', () => phone.see('Copied to clipboard!')]);
  expect(heard()).toEqual(['Copied to clipboard!']);

  // This text gets into the receiver field with the press of "copy-button" below, and is refused
  // there.
  device.clipboard = 'nobody';
  await walk(phone, [
    'navigation-header-back-button',
    'balance-send-button',
    'pin-pad-button-2',
    'send-next-button',
    'copy-button',
  ]);
  await phone.see('Public address is invalid.');
  expect(heard()).toEqual(['Send STEP 2/2', 'Public address is invalid.']);
  await phone.type('send-to-text-input', OWN);
  await phone.see(/^Receiver address must not be same/);
  expect(heard()).toEqual(['Receiver address must not be same as owner address.']);
  await phone.press('Clear');
  await walk(phone, [['send-to-text-input', SHOP], 'send-next-button', () => phone.see('Transaction')]);
  expect(heard()).toEqual(['Transaction']);

  // The node doesn't reply, so the result of the payment is only known when the wallet is locked again. The result must
  // not be read out then, because somebody else may be listening.
  sandbox.steer('/node/tron/wallet/broadcast', 'hang');
  await phone.press('send-next-button');
  await phone.see(ASKED);
  await typePin(phone);
  // The request for the payment's PIN must be gone first. Otherwise the wait after the return
  // could find this old request instead of the one that locks the wallet.
  await phone.seeNoMore(ASKED);
  await phone.goAway(60);
  await phone.see(ASKED);
  // Waits until the result screen exists behind the lock. Without this, the next check could pass
  // merely because there was no result yet.
  await expect.poll(() => [...device.screens].join()).toContain('transactionresult');
  // The first request belongs to the payment, the second to the lock. Nothing about the result
  // comes after them.
  expect(heard()).toEqual([ASKED, ...TYPED, ASKED]);
  await typePin(phone);
  await phone.see('NOT CONFIRMED YET');
  expect(heard()).toEqual([...TYPED, expect.stringMatching(/^NOT CONFIRMED YET\nThe network has not answered,/)]);
});

test.for(SYSTEMS)(
  "while the card asks for a signature, the screen reader can't reach anything else on %s",
  async (os, { openWallet }) => {
    const phone = await openWallet(os);
    await walk(phone, ['menu-browser-button', 'Exchanges', 'Tidepool']);
    // Looks up the button anew at each call, as the page may not have loaded at the first ones.
    const login = () => phone.webPage()?.querySelector('#login') as { click(): void } | null | undefined;
    await expect.poll(login).toBeTruthy();
    await phone.see('browser-footer-go-home-btn');
    phone.device.announced.length = 0;
    login()?.click();
    await phone.see(/^Log in to Tidepool/);
    // The footer button was there before the login, so its absence is due to the card.
    expect(phone.find('browser-footer-go-home-btn')).toBeUndefined();
    expect(phone.find('browser-header-url-input')).toBeUndefined();
    await phone.press('Confirm');
    await typePin(phone, OTHER_PIN);
    // Reads the list without emptying it, unlike `heard` above, because a repeated poll would
    // otherwise lose the earlier entries.
    await expect.poll(() => phone.device.announced).toEqual(['Confirm', 'Enter your PIN', ...TYPED, REFUSED]);
    await phone.press('sign-backdrop');
    await phone.press('Reject');
    await phone.see('browser-footer-go-home-btn');
  },
);

test.for(SYSTEMS)(
  "the screen reader doesn't announce the words or the PIN of a new wallet on %s",
  async (os, { openPhone }) => {
    const phone = openPhone(os);
    await acceptPolicy(phone);
    await phone.press('Create wallet');
    await choosePin(phone);
    // The next screen names its buttons after the words: if the first word were "apple", the
    // button would be "seed-word-apple".
    const word = textOf(last(await phone.see('seed-word-1')));
    await walk(phone, ['I wrote them down', `seed-word-${word}`]);
    const selected = () =>
      phone
        .seen()
        .map(last)
        .filter(({ props }) => props.accessibilityState?.selected);
    // Proves that the tap has taken effect before the announcements are checked.
    await expect.poll(() => selected().map(textOf)).toEqual([word]);
    // The list was never emptied, so it covers everything since the start of the app.
    expect(phone.device.announced).toEqual(['Choose a new PIN', ...TYPED, 'Enter the PIN again', ...TYPED]);
  },
);
