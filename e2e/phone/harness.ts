/**
 * The wallet's real scripts of Android and iOS, started and used without a phone. Node runs them in a world that knows
 * only what the phones' engine knows; twins stand for the native side, and know only what the libraries declare there.
 * `npx vitest run --config e2e/vitest.config.ts phone/NAME` runs such a test; the scripts are built first when something
 * changed.
 *
 *     import { SYSTEMS, test } from './harness';
 *
 *     test.for(SYSTEMS)('shows the balance on %s', async (os, { openWallet, sandbox }) => {
 *       const phone = await openWallet(os);
 *       await phone.press('BTC');
 *       await phone.see(/BTC$/);
 *     });
 *
 * `openWallet` answers a phone of its own with an open wallet on it, `openPhone` one on which the wallet was never
 * started. hands.ts tells what can be done with it, device.ts what can be asked of it and set.
 *
 * A test fails when its phone noted something: a crash, a warning of React Native, a handled failure, a call that no
 * phone knows. One that provokes that looks at `notes` and empties them: `expect(phone.notes.splice(0)).toEqual([...])`.
 * "not played" and "no module" name what a phone would have answered: add it to native/. "STUCK" tells what an iPhone
 * refused to show: native/windows.ts has its rules.
 */
import { test as base, expect } from 'vitest';
import { type Sandbox, startSandbox } from '../../sandbox';
import type { System } from './device';
import { createPhone, type Phone } from './phone';
import { restoreWallet, typePin } from './steps';

export const SYSTEMS: System[] = ['android', 'ios'];

export const test = base
  // biome-ignore lint/correctness/noEmptyPattern: Vitest reads here which fixtures are needed.
  .extend('sandbox', { scope: 'file' }, async ({}, { onCleanup }): Promise<Sandbox> => {
    const sandbox = await startSandbox();
    onCleanup(sandbox.close);
    return sandbox;
  })
  /** Phones on which a wallet was restored, for others to begin with. */
  .extend('restored', { scope: 'file' }, async ({ sandbox }, { onCleanup }) => {
    const phones: Phone[] = [];
    onCleanup(() => {
      for (const phone of phones) phone.throwAway();
    });
    async function restore(os: System) {
      const phone = createPhone({ os, sandboxUrl: sandbox.url });
      phones.push(phone);
      await restoreWallet(phone);
      phone.end();
      return phone.device;
    }
    const restoring = new Map<System, ReturnType<typeof restore>>();
    return (os: System) => {
      const device = restoring.get(os) ?? restore(os);
      restoring.set(os, device);
      return device;
    };
  })
  .extend('phones', async ({ sandbox }, { onCleanup }) => {
    const phones: Phone[] = [];
    onCleanup(() => {
      for (const phone of phones) phone.throwAway();
      sandbox.release();
      expect(phones.flatMap(({ notes }) => notes)).toEqual([]);
    });
    return phones;
  })
  .extend('openPhone', async ({ sandbox, phones }) => (os: System) => {
    const phone = createPhone({ os, sandboxUrl: sandbox.url });
    phones.push(phone);
    return phone;
  })
  .extend('openWallet', async ({ sandbox, phones, restored }) => async (os: System) => {
    const phone = createPhone({ os, sandboxUrl: sandbox.url, before: await restored(os) });
    phones.push(phone);
    await typePin(phone);
    await phone.see('menu-home-button');
    return phone;
  });
