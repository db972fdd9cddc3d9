/** Tests that the wallet protects its secrets from the app switcher, from screenshots and in the clipboard. */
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

test.for(SYSTEMS)(
  'copied words are removed from the clipboard of %s, even while the wallet is in the background',
  async (os, { openPhone }) => {
    const phone = openPhone(os);
    const { device } = phone;
    await acceptPolicy(phone);
    await phone.press('Create wallet');
    await choosePin(phone);
    await phone.see('seed-word-12');
    const copy = async () => {
      await phone.press('seed-copy-button');
      await expect.poll(() => device.clipboard.split(' ')).toHaveLength(12);
    };
    await copy();
    if (os === 'ios') {
      // The iPhone clears the clipboard itself. The wallet can't check the clipboard first, because an iPhone asks the
      // user whenever an app reads it.
      expect(device.clipboardLifetime).toBe(30);
      return;
    }
    await phone.goAway(31);
    await expect.poll(() => device.clipboard).toBe('');
    await copy();
    device.clipboard = 'something else';
    await phone.goAway(31);
    await phone.see('seed-word-12');
    expect(device.clipboard).toBe('something else');
  },
);
