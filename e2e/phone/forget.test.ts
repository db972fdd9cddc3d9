/**
 * Tests for a lost keychain, a forgotten PIN, and erasing the wallet. A phone can lose the keychain but keep the
 * wallet's files, or the other way round.
 */
import { mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { expect } from 'vitest';
import { WORDS } from '../steps';
import { SYSTEMS, test } from './harness';
import { choosePin, restoreWallet, typePin, walk } from './steps';

/**
 * Each test starts from an unlocked wallet and then takes away part of what the phone stores: the
 * keychain alone, the app's files with or without the keychain, or the data that the wallet erases
 * itself. Changes to `device` made before a restart are what the app finds when it starts again.
 * The first two tests end with a usable wallet restored from its words, while the last one
 * searches the storage directly for leftovers.
 */
const TRON = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';

test.for(SYSTEMS)('a wallet whose keychain was lost is restored from its words on %s', async (os, { openWallet }) => {
  const phone = await openWallet(os);
  phone.device.fingerprint = 'thumb';
  phone.device.keychain.clear();
  phone.restart();
  await typePin(phone);
  await phone.see("Your wallet can't be opened any more");
  await phone.press('Restore wallet');
  await choosePin(phone);
  await phone.see('minemonic-input');
  await phone.goAway(60);
  expect(phone.find('Enter your PIN'), 'without keys, no PIN can be checked').toBeUndefined();
  // Separates the words with line breaks instead of spaces, so this also checks that the input
  // accepts words pasted as a list.
  await phone.type('minemonic-input', WORDS.replaceAll(' ', '\n'));
  await phone.press('Restore');
  await phone.answer('Restore');
  await phone.see('Unlock faster');
  // The restored wallet exists now, so a minute away locks it, even though the offer of a faster
  // unlock is still open.
  await phone.goAway(60);
  await typePin(phone);
  await phone.press('Not now');
  await phone.see('menu-home-button');
  // The new keys must have reached the keychain. If they were only in memory, the PIN would fail
  // after this restart.
  phone.restart();
  await typePin(phone);
  await phone.see('menu-home-button');
});

test.for(SYSTEMS)(
  'after three wrong PINs, the wallet explains how to restore it without the PIN on %s',
  async (os, { openWallet }) => {
    const phone = await openWallet(os);
    const { device } = phone;
    const typeWrong = async (told: string | RegExp) => {
      await typePin(phone, '111111');
      await phone.see(told);
    };
    const slip = 'Wrong PIN. Try again.';
    phone.restart();
    for (let count = 0; count < 2; count++) await typeWrong(slip);
    await typePin(phone);
    await phone.see('menu-home-button');
    // Entering the right PIN has reset the count of wrong ones.
    await phone.goAway(60);
    // Two slips before the right PIN and two here make four. Without the reset, the explanation
    // for three wrong PINs would replace the message `slip` too early.
    for (let count = 0; count < 2; count++) await typeWrong(slip);
    await typeWrong(/12 words.*delete the app and install it again/);

    phone.end();
    rmSync(device.folder, { recursive: true });
    mkdirSync(device.folder);
    // When the user deletes an app, Android deletes the app's keychain, too. An iPhone keeps it for the next
    // installation.
    if (os === 'android') device.keychain.clear();
    phone.restart();
    await restoreWallet(phone);
  },
);

test.for(SYSTEMS)('erasing the wallet removes its data from all files of %s', async (os, { openWallet }) => {
  const phone = await openWallet(os);
  const { device } = phone;
  // Reads each byte as one character, so that plain text such as an address can be found in binary
  // files, too.
  const files = () =>
    readdirSync(device.folder, { recursive: true, withFileTypes: true })
      .filter((entry) => entry.isFile())
      .map((entry) => readFileSync(join(entry.parentPath, entry.name), 'latin1'))
      .join();
  // Shows that the search can find the address at all. Otherwise its absence at the end would
  // prove nothing.
  expect(files()).toContain(TRON);
  await walk(phone, [
    'home-add-account-icon',
    'add-account-import-label',
    'add-account-family-1',
    ['private-key-input', '4c0883a69102937d6231471b5dbb6204fe5129617082792ae468d01a3f362318'],
    'add-account-button',
  ]);
  await typePin(phone);
  await phone.see('balance-send-button');
  await phone.press('menu-settings-button');
  await phone.press('settings-reset-wallet-button');
  const { message } = await phone.answer('Erase');
  expect(message).toMatch(/12 secret words.*Keep the private keys of imported ones/s);
  await phone.see('Enter your PIN');
  await typePin(phone);
  await phone.see('Welcome to Pelora');
  expect(files()).not.toContain(TRON);
  expect([...device.keychain.keys()].filter((key) => key.includes('deviceKeys'))).toEqual([]);
});
