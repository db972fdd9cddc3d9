/** What a user does over and over. */
import { PIN, WORDS } from '../steps';
import type { Phone } from './phone';

export async function typePin(phone: Phone, pin = PIN) {
  for (const digit of pin) await phone.press(`pin-pad-button-${digit}`);
}

export async function acceptPolicy(phone: Phone) {
  await phone.press('privacy-policy-switch');
  await phone.press('Continue');
}

/** The PIN of a new wallet, typed twice. */
export async function choosePin(phone: Phone) {
  await phone.see('Choose a new PIN');
  await typePin(phone);
  await phone.see('Enter the PIN again');
  await typePin(phone);
}

/** From the first start to the open wallet. */
export async function restoreWallet(phone: Phone) {
  await acceptPolicy(phone);
  await phone.press('Restore wallet');
  await choosePin(phone);
  await phone.type('minemonic-input', WORDS);
  await phone.press('Restore');
  await phone.answer('Restore');
  await phone.see('menu-home-button');
}
