/** Steps that many tests share, such as entering the PIN and restoring a wallet. */
import { PIN, WORDS } from '../steps';
import type { Phone } from './phone';
import { last, textOf } from './screen/seen';

/** A step is a view to press, a field with the text to type into it, or a function to call. */
export type Step = string | [field: string, text: string] | ((phone: Phone) => unknown);

export async function walk(phone: Phone, steps: readonly Step[]) {
  for (const step of steps) {
    if (typeof step === 'function') await step(phone);
    else if (typeof step === 'string') await phone.press(step);
    else await phone.type(...step);
  }
}

/** Enters a transfer of a few TRX, from the home screen to the summary before sending. */
export const enterTransfer = (phone: Phone, to: string, trx: number) =>
  walk(phone, [
    'TRX',
    'balance-send-button',
    `pin-pad-button-${trx}`,
    'send-next-button',
    ['send-to-text-input', to],
    'send-next-button',
    () => phone.see('Transaction'),
  ]);

export async function typePin(phone: Phone, pin = PIN) {
  for (const digit of pin) await phone.press(`pin-pad-button-${digit}`);
}

export async function acceptPolicy(phone: Phone) {
  await phone.press('privacy-policy-switch');
  await phone.press('Continue');
}

/** Enters the PIN of a new wallet, and repeats it. */
export async function choosePin(phone: Phone) {
  await phone.see('Choose a new PIN');
  await typePin(phone);
  await phone.see('Enter the PIN again');
  await typePin(phone);
}

/** Reads the words of a new wallet, and taps them in the right order on the next screen. */
export async function verifyWords(phone: Phone) {
  const words = [];
  for (let number = 1; number <= 12; number++) words.push(textOf(last(await phone.see(`seed-word-${number}`))));
  await phone.press('I wrote them down');
  for (const word of words) await phone.press(`seed-word-${word}`);
  await phone.press('Verify');
}

/** Restores a wallet, from the welcome screen to the home screen. */
export async function restoreFromWords(phone: Phone) {
  await phone.press('Restore wallet');
  await choosePin(phone);
  await phone.type('minemonic-input', WORDS);
  await phone.press('Restore');
  await phone.answer('Restore');
  await phone.see('menu-home-button');
}

/** Restores a wallet, from the first start to the home screen. */
export async function restoreWallet(phone: Phone) {
  await acceptPolicy(phone);
  await restoreFromWords(phone);
}
