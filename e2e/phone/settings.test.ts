/** Tests for settings that need the network, on a phone without a connection. */
import { expect } from 'vitest';
import { SYSTEMS, test } from './harness';
import { typePin } from './steps';

test.for(SYSTEMS)(
  "offline, the wallet says that the language can't be changed, and that a new currency is used only after the next update, on %s",
  async (os, { openWallet }) => {
    const phone = await openWallet(os);
    const { device } = phone;
    await phone.see(/^≈ .* USD$/);
    // The connection may be cut only after the amounts have loaded, because the test later expects
    // to find a USD value while offline.
    await phone.seeNoMore(/^-\.--$/);
    await phone.press('menu-settings-button');
    await phone.press('settings-language-button');
    await phone.see('Português');
    device.isOnline = false;
    await phone.press('Português');
    expect((await phone.answer('OK')).message).toContain('check your connection');
    await phone.press('settings-currency-button');
    await phone.press('EUR');
    expect((await phone.answer('OK')).message).toContain('once they can be updated');
    await phone.press('menu-home-button');
    // The value is still in USD although EUR has been chosen. It changes to EUR only after the
    // update below.
    await phone.see(/^≈ .* USD$/);

    device.isOnline = true;
    await phone.press(/^Balances could not be updated/);
    await phone.see(/^≈ .* EUR$/);
    await phone.press('menu-settings-button');
    await phone.press('settings-language-button');
    // The same choice as before, now with a connection. This time the answer names the language,
    // and the PIN is needed before the menu can be used again.
    await phone.press('Português');
    expect((await phone.answer('OK')).title).toContain('Português');
    await typePin(phone);
    await phone.press('menu-settings-button');
    await phone.see('Ajustes');
    // Notes that begin with "handled" are allowed, since the test provokes failures itself. Any
    // other note fails the test.
    expect(phone.notes.splice(0).filter((note) => !note.startsWith('handled'))).toEqual([]);
  },
);
