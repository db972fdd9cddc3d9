/** Tests that the back end for notifications knows the wallet's accounts, and under which id it reaches the phone. */
import { expect } from 'vitest';
import type { Sandbox } from '../../sandbox';
import { Reply } from '../../sandbox/types';
import { SYSTEMS, test } from './harness';
import type { Phone } from './phone';
import { restoreFromWords, restoreWallet, typePin, walk } from './steps';

const REGISTRATION = 'POST /push/v1/save-device';
/**
 * Matches a part only, because a note also contains its kind and the error's stack, as in
 * `handled: pelora_subscribe_error: ...`.
 */
const FAILURE = expect.stringContaining('pelora_subscribe_error');
const TRON = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
const SECOND_TRON = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';

/**
 * Tests compare with this very object by `toBe`, so it must be neither copied nor changed.
 */
const NOTHING = { addresses: [] as string[], notificationId: '' };

/**
 * Opens a wallet, and waits until it is registered with its push id. `registry.stored` is what the back end has stored
 * about the phone. While `registry.isDown` is true, the back end refuses all requests.
 */
async function openRegistered(openWallet: () => Promise<Phone>, sandbox: Sandbox) {
  const registry = { stored: NOTHING, isDown: false, requests: 0 };
  // Counts a request before it may be refused, so `requests` includes failed ones. `stored`
  // changes only while the back end is up.
  sandbox.steer('/push', ({ method, body }) => {
    registry.requests++;
    if (registry.isDown) return new Reply(503);
    registry.stored = method === 'DELETE' ? NOTHING : (body as typeof NOTHING);
    return undefined;
  });
  const phone = await openWallet();
  // `stored` starts with an empty id, so this ends only after a registration that carries a push
  // id.
  await expect.poll(() => registry.stored.notificationId).not.toBe('');
  expect(registry.stored.addresses).toContain(TRON);
  return { phone, registry };
}

test.for(SYSTEMS)(
  'a new wallet is registered with its push id until the back end confirms it, on %s',
  async (os, { openPhone, sandbox }) => {
    const phone = openPhone(os);
    const { device } = phone;
    // Before the phone has a push id, `device.pushId` is empty and the comparison uses `none`. A
    // body with an empty id therefore doesn't count as registered with its id.
    const isWithId = ({ body }: { body: unknown }) =>
      (body as { notificationId: string }).notificationId === (device.pushId || 'none');
    // Counts from the start of the test, including requests that were cut, so the expected numbers
    // below rise from 1 to 3.
    const registrations = () => sandbox.requests(REGISTRATION).filter(isWithId).length;

    await phone.see('privacy-policy-switch');
    // Gives the app time and a return from the background, since a missing request proves
    // something only after the occasions for it have passed.
    await phone.goAway(60);
    await phone.rest();
    expect(device.asked, 'there is no wallet yet').toEqual([]);
    expect(device.pushId).toBe('');

    // Cuts only registrations that carry the id. One sent earlier without it isn't affected.
    sandbox.steer(REGISTRATION, (request) => (isWithId(request) ? 'cut' : undefined));
    await restoreWallet(phone);
    await expect.poll(registrations).toBe(1);
    expect(device.asked).toEqual(['notifications']);
    // Each attempt empties the notes, so the failure must be the only note found at once, and
    // nothing is left over for later checks.
    await expect.poll(() => phone.notes.splice(0)).toEqual([FAILURE]);

    sandbox.release();
    // Coming back to the app is what triggers the next attempt, now that the requests are no
    // longer cut.
    await phone.goAway(5);
    await expect.poll(registrations).toBe(2);

    phone.restart();
    await typePin(phone);
    // Each start registers the phone again, because an earlier version may have done so without its id.
    await expect.poll(registrations).toBe(3);
  },
);

test.for(SYSTEMS)(
  'an account that is added while the back end fails is registered when the user returns, on %s',
  async (os, { openWallet, sandbox }) => {
    const { phone, registry } = await openRegistered(() => openWallet(os), sandbox);

    registry.isDown = true;
    await walk(phone, [
      'home-add-account-icon',
      'add-account-create-label',
      'add-account-family-3',
      'add-account-button',
    ]);
    await typePin(phone);
    // Wait for the failure before the back end recovers. Otherwise the first attempt might
    // succeed, and the return below would prove nothing.
    await expect.poll(() => phone.notes.splice(0)).toEqual([FAILURE]);
    registry.isDown = false;
    await phone.goAway(5);
    await expect.poll(() => registry.stored.addresses).toContain(SECOND_TRON);

    // Copies the number, so later requests raise `registry.requests` but not this one. Another
    // return to the app must then leave both equal.
    const { requests } = registry;
    await phone.goAway(5);
    await phone.rest();
    expect(registry.requests, 'the back end has the latest accounts').toBe(requests);
  },
);

test.for(SYSTEMS)(
  'the accounts of an erased wallet are removed at a later start if the back end fails, on %s',
  async (os, { openWallet, sandbox }) => {
    const { phone, registry } = await openRegistered(() => openWallet(os), sandbox);

    registry.isDown = true;
    await walk(phone, ['menu-settings-button', 'settings-reset-wallet-button', () => phone.answer('Erase')]);
    await typePin(phone);
    await expect.poll(() => phone.notes.splice(0)).toEqual([FAILURE]);
    await phone.see('Welcome to Pelora');

    registry.isDown = false;
    // The phone starts without a wallet now, so no PIN is typed, and the removal has to come from
    // something that outlived the erasing.
    phone.restart();
    // Only a `DELETE` request puts this object there. A registration with an empty list of
    // addresses would not pass.
    await expect.poll(() => registry.stored).toBe(NOTHING);
    // Shows that the late removal doesn't keep a restored wallet from being registered again.
    await restoreFromWords(phone);
    await expect.poll(() => registry.stored.addresses).toContain(TRON);
  },
);
