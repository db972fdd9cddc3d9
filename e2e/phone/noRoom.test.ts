/**
 * Tests for a phone whose disk is full. The wallet must stay usable, warn the user once, and store everything when
 * there is room again.
 */
import { expect } from 'vitest';
import { WORDS } from '../steps';
import { SYSTEMS, test } from './harness';
import { acceptPolicy, choosePin, enterTransfer, typePin } from './steps';

const SHOP = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
const isNoise = (note: string) => note.startsWith('handled');

test.for(SYSTEMS)(
  'with a full disk the wallet stays usable, and it stores the changes later, on %s',
  async (os, { openWallet }) => {
    const phone = await openWallet(os);
    const { device } = phone;
    await phone.see(/^≈ .* USD$/);
    device.isFull = true;
    await phone.press('Hide amounts');
    expect((await phone.answer('OK')).title).toBe('Your changes are not being saved');
    await phone.see('Show amounts');
    await phone.press('TRX');
    await phone.see('balance-send-button');
    await phone.press('navigation-header-back-button');
    await phone.press('menu-settings-button');
    await phone.see('Settings');
    expect(device.alerts).toEqual([]);

    device.isFull = false;
    // The wallet repeats a failed write every few seconds.
    await new Promise((resolve) => setTimeout(resolve, 4_000));
    phone.restart();
    await typePin(phone);
    await phone.see('Show amounts');
    expect(phone.notes.splice(0).filter((note) => !isNoise(note))).toEqual([]);
  },
);

test.for(SYSTEMS)("a payment that can't be stored isn't sent on %s", async (os, { openWallet, sandbox }) => {
  const phone = await openWallet(os);
  const { device } = phone;
  await enterTransfer(phone, SHOP, 7);
  const before = sandbox.chains.balance('TRX', SHOP);
  device.isFull = true;
  await phone.press('send-next-button');
  await phone.see('Enter your PIN');
  await typePin(phone);
  await phone.see(/^Nothing was sent/);
  expect(sandbox.chains.balance('TRX', SHOP)).toBe(before);
  phone.notes.length = 0;
});

test.for(SYSTEMS)(
  'a restore reports a full disk, and works when there is room again, on %s',
  async (os, { openPhone }) => {
    const phone = openPhone(os);
    const { device } = phone;
    await acceptPolicy(phone);
    await phone.press('Restore wallet');
    await choosePin(phone);
    await phone.type('minemonic-input', WORDS);
    await phone.press('Restore');
    // Waits until the wallet asks whether to restore, and only then fills the disk. Otherwise the warning that nothing
    // can be stored might appear first.
    await expect.poll(() => device.alerts).toHaveLength(1);
    device.isFull = true;
    await phone.answer('Restore');
    // Closes other warnings, which appear when the wallet can't store something else meanwhile.
    while (!(await phone.answer('OK')).message?.includes('could not be saved on this device'));
    device.isFull = false;
    device.alerts.length = 0;
    await phone.press('Restore');
    await phone.answer('Restore');
    await phone.see('menu-home-button');
    phone.restart();
    await typePin(phone);
    await phone.see('menu-home-button');
    expect(phone.notes.splice(0).filter((note) => !isNoise(note))).toEqual([]);
  },
);
