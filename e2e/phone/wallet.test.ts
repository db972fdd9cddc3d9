/** Tests the main use of the wallet: restoring it on a new phone, paying, and starting it again. */
import { expect } from 'vitest';
import { SYSTEMS, test } from './harness';
import { enterTransfer, restoreWallet, typePin } from './steps';

const SHOP = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';

test.for(SYSTEMS)(
  'a restored wallet shows its balance, pays, and starts again on %s',
  async (os, { openPhone, sandbox }) => {
    const phone = openPhone(os);
    await restoreWallet(phone);
    await phone.see(/^≈ .* USD$/);
    // A total in USD can be visible while another amount is still unknown, so the test also waits
    // until no text on the screen is just `-.--`.
    await phone.seeNoMore(/^-\.--$/);

    const tabs = { feed: 'News', swap: 'swap-title', settings: 'Settings', home: 'home-title' };
    for (const [tab, content] of Object.entries(tabs)) {
      await phone.press(`menu-${tab}-button`);
      await phone.see(content);
    }

    // The balance is read before the payment, so the check below depends only on the difference,
    // and not on what the shop held before.
    const before = sandbox.chains.balance('TRX', SHOP);
    await enterTransfer(phone, SHOP, 7);
    await phone.press('send-next-button');
    await phone.see('Enter your PIN');
    await typePin(phone);
    await phone.see('SUCCESS');
    // One TRX has 1,000,000 smallest units, so 7 TRX are 7,000,000. The `n` is needed because
    // `toBe` doesn't take a number for an equal bigint.
    expect(sandbox.chains.balance('TRX', SHOP) - before).toBe(7_000_000n);

    phone.restart();
    await typePin(phone);
    await phone.see('home-title');
  },
);
