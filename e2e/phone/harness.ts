/**
 * Test fixtures that run the wallet's real scripts for Android and iOS without a phone. Node runs a script in a context
 * that has only the built-in names of Hermes, the phones' engine. Fakes replace the native modules, and have only what
 * the libraries declare for a phone. Run a file with `npx vitest run --config e2e/vitest.config.ts phone/NAME`. The
 * scripts are built first if something has changed.
 *
 *     import { SYSTEMS, test } from './harness';
 *
 *     test.for(SYSTEMS)('shows the balance on %s', async (os, { openWallet, sandbox }) => {
 *       const phone = await openWallet(os);
 *       await phone.press('BTC');
 *       await phone.see(/BTC$/);
 *     });
 *
 * `openWallet` returns a new phone with a restored, unlocked wallet. `openPhone` returns a new phone on which the
 * wallet was never started. hands.ts lists the actions of a phone's user. device.ts lists the phone's settings, and
 * what the phone records about the app.
 *
 * A test fails if its phone has recorded a problem: a crash, a warning of React Native, a handled failure, or a call
 * that no phone supports. A test that causes problems on purpose checks `notes` and empties it:
 * `expect(phone.notes.splice(0)).toEqual([...])`.
 *
 * "not played" and "no module" mean that the app has used something that a real phone offers, but the fakes don't: add
 * it in native/. "STUCK" means that an iPhone would have refused to show a window: native/windows.ts explains the
 * rules.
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
  /**
   * Restores a wallet once for each system. `openWallet` starts with a copy of that phone's storage, because restoring
   * a wallet in each test would take too long.
   */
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
