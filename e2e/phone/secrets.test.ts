/** What the phone is told, so that it keeps the wallet's secrets and looks like it. */
import { expect } from 'vitest';
import { SYSTEMS, test } from './harness';
import { acceptPolicy, choosePin } from './steps';

test.for(SYSTEMS)(
  'new words are hidden from the app switcher and from screenshots on %s',
  async (os, { openPhone }) => {
    const phone = openPhone(os);
    const { device } = phone;
    await acceptPolicy(phone);
    expect(device.scheme).toBe('dark');
    await phone.press('Create wallet');
    await choosePin(phone);
    await phone.see('seed-word-12');
    expect(device.refusesCapture).toBe(os === 'android');
    await phone.goAway(5, () => phone.see('curtain'));
    await phone.seeNoMore('curtain');
    await phone.press('navigation-header-back-button');
    await phone.see('Create wallet');
    expect(device.refusesCapture).toBe(false);
    expect(device.asked).toEqual([]);
  },
);
