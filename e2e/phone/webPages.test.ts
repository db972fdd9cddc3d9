/** A web page in the wallet's browser: what it asks for comes over the bridge to the card, and the answer goes back. */
import { expect } from 'vitest';
import { SYSTEMS, test } from './harness';
import { typePin } from './steps';

const POOL = 'TRnEUa5YLeHxqP7nB6pHpTQrmKTbAibEnJ';

test.for(SYSTEMS)(
  'a page asks one thing at a time, and gets what was confirmed, on %s',
  async (os, { openWallet, sandbox }) => {
    const phone = await openWallet(os);
    await phone.press('menu-browser-button');
    await phone.press('Exchanges');
    await phone.press('Tidepool');

    const shown = (selector: string) => phone.webPage()?.querySelector(selector);
    const said = (button: string) => (shown(`output[for="${button}"]`) as { value?: string } | null)?.value;
    await expect.poll(() => shown('#login')).toBeTruthy();
    const press = (button: string) => (shown(`#${button}`) as unknown as { click(): void }).click();
    press('login');
    await phone.see(/^Log in to Tidepool/);
    press('tip');
    await expect.poll(() => said('tip')).toBe('Failed: The wallet is asking already.');
    await phone.press('Confirm');
    await typePin(phone);
    await expect.poll(() => said('login'), { timeout: 20_000 }).toMatch(/^Logged in as T\w{33}$/);

    // Whoever is told that it failed pays again.
    const before = sandbox.chains.balance('TRX', POOL);
    sandbox.steer('/node/tron/wallet/broadcast', 'cut');
    press('tip');
    await phone.see('5 TRX');
    await phone.press('Confirm');
    await typePin(phone);
    await expect.poll(() => said('tip'), { timeout: 20_000 }).toMatch(/^Sent: /);
    expect(sandbox.chains.balance('TRX', POOL) - before).toBe(5_000_000n);

    await phone.press('browser-footer-go-home-btn');
    await phone.see('Explore the crypto world');
    await phone.press('browser-footer-go-home-btn');
    await phone.see('home-title');
  },
);
