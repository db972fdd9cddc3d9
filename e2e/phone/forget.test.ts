/** The keychain and the wallet's files don't always share their fate, and an erased wallet leaves neither. */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect } from 'vitest';
import { WORDS } from '../steps';
import { SYSTEMS, test } from './harness';
import { choosePin, typePin } from './steps';

const TRON = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';

test.for(SYSTEMS)('a wallet whose keychain was lost comes back from its words on %s', async (os, { openWallet }) => {
  const phone = await openWallet(os);
  phone.device.keychain.clear();
  phone.restart();
  await typePin(phone);
  await phone.see("Your wallet can't be opened any more");
  await phone.press('Restore wallet');
  await choosePin(phone);
  await phone.type('minemonic-input', WORDS.replaceAll(' ', '\n'));
  await phone.press('Restore');
  await phone.answer('Restore');
  await phone.see('menu-home-button');
  phone.restart();
  await typePin(phone);
  await phone.see('menu-home-button');
});

test.for(SYSTEMS)('of an erased wallet nothing is left in the files of %s', async (os, { openWallet }) => {
  const phone = await openWallet(os);
  const { device } = phone;
  const files = () =>
    readdirSync(device.folder, { recursive: true, withFileTypes: true })
      .filter((entry) => entry.isFile())
      .map((entry) => readFileSync(join(entry.parentPath, entry.name), 'latin1'))
      .join();
  expect(files()).toContain(TRON);
  await phone.press('menu-settings-button');
  await phone.press('settings-reset-wallet-button');
  await phone.answer('Erase');
  await phone.see('Enter your PIN');
  await typePin(phone);
  await phone.see('Welcome to Pelora');
  expect(files()).not.toContain(TRON);
  expect([...device.keychain.keys()].filter((key) => key.includes('deviceKeys'))).toEqual([]);
});
