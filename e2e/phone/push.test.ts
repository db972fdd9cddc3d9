/** Tests that the back end for notifications knows under which id the push service reaches the phone. */
import { expect } from 'vitest';
import { SYSTEMS, test } from './harness';
import { restoreWallet, typePin } from './steps';

const REGISTRATION = 'POST /push/v1/save-device';

test.for(SYSTEMS)(
  'a new wallet is registered with its push id until the back end confirms it, on %s',
  async (os, { openPhone, sandbox }) => {
    const phone = openPhone(os);
    const { device } = phone;
    const isWithId = ({ body }: { body: unknown }) =>
      (body as { notificationId: string }).notificationId === (device.pushId || 'none');
    const registrations = () => sandbox.requests(REGISTRATION).filter(isWithId).length;

    await phone.see('privacy-policy-switch');
    await phone.goAway(60);
    await phone.rest();
    expect(device.asked, 'there is no wallet yet').toEqual([]);
    expect(device.pushId).toBe('');

    sandbox.steer(REGISTRATION, (request) => (isWithId(request) ? 'cut' : undefined));
    await restoreWallet(phone);
    await expect.poll(registrations).toBe(1);
    expect(device.asked).toEqual(['notifications']);
    await expect.poll(() => phone.notes.splice(0)).toEqual([expect.stringContaining('pelora_subscribe_error')]);

    sandbox.release();
    await phone.goAway(5);
    await expect.poll(registrations).toBe(2);

    phone.restart();
    await typePin(phone);
    // Each start registers the phone again, because an earlier version may have done so without its id.
    await expect.poll(registrations).toBe(3);
  },
);
