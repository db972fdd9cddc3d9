/**
 * Tests that a payment isn't lost if the phone ends the app while the payment is being sent. The request still reaches
 * the network, but the app never gets the reply.
 */
import { expect } from 'vitest';
import { SYSTEMS, test } from './harness';
import { enterTransfer, typePin, walk } from './steps';

const SHOP = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
const BROADCAST = '/node/tron/wallet/broadcast';

test.for(SYSTEMS)(
  'a payment is in the history although the app ended before the reply arrived, on %s',
  async (os, { openWallet, sandbox }) => {
    const phone = await openWallet(os);
    const before = sandbox.chains.balance('TRX', SHOP);
    await enterTransfer(phone, SHOP, 3);
    await walk(phone, ['send-next-button', () => phone.see('Enter your PIN')]);
    const asked = sandbox.requests(BROADCAST).length;
    await typePin(phone);
    await expect.poll(() => sandbox.requests(BROADCAST).length, { interval: 1 }).toBeGreaterThan(asked);
    phone.restart();
    await typePin(phone);
    await expect.poll(() => sandbox.chains.balance('TRX', SHOP) - before).toBe(3_000_000n);
    await walk(phone, ['TRX', () => phone.see('Unconfirmed')]);
  },
);
