/** Tests for setting up a wallet, from the first start to the home screen, and for unlocking it later. */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { Reply } from '../sandbox/types';
import { DARK, SMALL_LIGHT, saveScreenshot, test } from './harness';
import { acceptPolicy, addFinger, choosePin, enterWrongPin, press, restoreWallet, typePin, WORDS } from './steps';

/** The addresses of the mnemonic `WORDS`, one for each coin. */
const ADDRESSES = [
  'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE',
  'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu',
  '0x9858EfFD232B4033E47d90003D41EC34EcaEda94',
  'ltc1qjmxnz78nmc8nq77wuxh25n2es7rzm5c2rkk4wh',
  'dgb1q9gmf0pv8jdymcly6lz6fl7lf6mhslsd72e2jq8',
  'DBus3bamQjgJULBJtYXpEzDWQRwF5iwxgC',
  'XoJA8qE3N2Y3jMLEtZ3vcN42qseZ8LvFf5',
  'bnb1rxhz5vdv4fvdjye8gxqvfv0yvg20jtlwf4f38d',
  'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3',
  'qqyx49mu0kkn9ftfj6hje6g2wfer34yfnq5tahq3q6',
];

/**
 * This tab serves as the sign that the wallet is open: the tests wait for it after unlocking, and
 * expect none while the wallet is locked.
 */
const homeTab = (page: Page) => page.getByTestId('menu-home-button');

/**
 * Presses a button twice, as impatient users do. The next screen has a button in the same place, which must ignore the
 * second press.
 */
const pressTwice = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).dblclick({ delay: 10 });

async function readWords(page: Page) {
  // Waits for the twelfth word, so that the list isn't read while it's incomplete. The ids on this
  // screen end in the position, whereas those that `choose` uses end in the word itself.
  await page.getByTestId('seed-word-12').first().waitFor();
  const words = page.getByRole('listitem').locator('[data-testid^=seed-word-]');
  return words.allTextContents();
}

/** Chooses the words in this order. A word may be in the list twice, so the first match is taken. */
async function choose(page: Page, words: string[]) {
  for (const word of words) await page.getByTestId(`seed-word-${word}`).first().click();
}

test.for([DARK, SMALL_LIGHT])(
  'a new wallet is created step by step, %o',
  async (appearance, { openWallet, sandbox, errors }) => {
    const page = await openWallet(appearance);
    const seeAndSave = async (text: string, name: string) => {
      await page.getByText(text, { exact: true }).waitFor();
      await saveScreenshot(page, `onboarding-${appearance.theme}-${name}`);
    };
    // The finger must exist before the wallet is set up, because the last step offers to unlock
    // with it.
    await addFinger(page);
    await seeAndSave('Continue', '1-policy');
    // Pressing "Continue" before accepting the terms must only bring up a message, which "OK"
    // closes. The policy is accepted after that.
    await press(page, 'Continue');
    await press(page, 'OK');
    await acceptPolicy(page);
    await seeAndSave('Welcome to Pelora', '2-welcome');
    await pressTwice(page, 'Create wallet');
    await seeAndSave('Choose a new PIN', '3-pin');
    await choosePin(page);

    const words = await readWords(page);
    expect(words).toHaveLength(12);
    await seeAndSave('I wrote them down', '4-words');
    await press(page, 'I wrote them down');
    // All the right words in the wrong order must be refused. toReversed() returns a copy, so
    // `words` keeps the right order for the second attempt.
    await choose(page, words.toReversed());
    await press(page, 'Verify');
    await page.getByText('The seed is not correct').waitFor();
    await press(page, 'OK');
    // The refused words are still selected. Pressing each one again takes it out, and only then
    // can they be chosen in the right order. Without this step, the next round would deselect
    // them, and the count of pressed buttons wouldn't be 12.
    for (const word of words) await page.getByRole('button', { name: word, exact: true }).first().click();
    await choose(page, words);
    expect(await page.getByRole('button', { pressed: true }).count()).toBe(12);
    await seeAndSave('Verify', '5-verify');
    await press(page, 'Verify');

    await seeAndSave('Keep it secret', '6-warning');
    await page.getByRole('switch').click();
    await pressTwice(page, 'Continue');
    await seeAndSave('Before you continue', '7-warning');
    await press(page, 'I understand');

    await page.getByTestId('text-input').fill('nobody');
    // A failed connection and an invalid code must lead to different messages. The same code is
    // therefore sent twice, first with the back end refusing and then with it answering.
    sandbox.steer('/referral', new Reply(503));
    await press(page, 'Confirm');
    await page.getByText('Could not update. Please check your connection.').waitFor();
    sandbox.release();
    // Forgets the errors that the refused request caused, so that they don't count against the
    // rest of the test.
    errors.length = 0;
    await press(page, 'Confirm');
    await seeAndSave('This referral code is invalid.', '8-referral');
    // Going back from here must not lead to the words or to the earlier steps.
    await page.goBack();
    // This button belongs to the referral step, so finding it after going back shows that the
    // wallet stayed there. The same is done at the next step with "Turn on".
    await pressTwice(page, 'I have no code');
    await seeAndSave('Unlock faster', '9-biometry');
    await page.goBack();
    await press(page, 'Turn on');
    expect(await homeTab(page).getAttribute('aria-selected')).toBe('true');
  },
);

test("if the words of a new wallet weren't verified, the next start creates another wallet", async ({ openWallet }) => {
  const page = await openWallet();
  await acceptPolicy(page);
  await press(page, 'Create wallet');
  await choosePin(page);
  const words = await readWords(page);
  await press(page, 'I wrote them down');
  await choose(page, words);
  // All words are chosen, but "Verify" wasn't pressed, so the wallet is still unverified when the
  // page reloads.
  await page.reload();

  // The policy doesn't have to be accepted again: the reload leads straight to the choice between
  // creating and restoring.
  await press(page, 'Create wallet');
  await choosePin(page);
  expect(await readWords(page)).not.toEqual(words);
});

test('a wallet is restored from its words, and opens only with its PIN', async ({ openWallet, sandbox }) => {
  const page = await openWallet();
  // Adds capitals and extra spaces, as a phone keyboard or a pasted text might. replace() with a
  // string changes only the first match, so the other words stay as they are.
  await restoreWallet(page, WORDS.replace('abandon', ' ABANDON ').replace(' about', '  About '));
  // Joins the paths and bodies of all requests into one text, because an address may be in either.
  const asked = () => JSON.stringify(sandbox.requests().map(({ path, body }) => [path, body]));
  // Polls until no address is left that the wallet hasn't asked about. If one was derived wrongly,
  // the failure message lists it.
  await expect.poll(() => ADDRESSES.filter((address) => !asked().includes(address))).toEqual([]);

  await page.reload();
  await page.getByText('Enter your PIN').waitFor();
  await saveScreenshot(page, 'lock');
  await enterWrongPin(page);
  // Going back after a wrong PIN must not lead past the lock. The right PIN then still has to
  // work.
  await page.goBack();
  expect(await homeTab(page).count()).toBe(0);
  await typePin(page);
  await homeTab(page).waitFor();
});

test("the owner's finger unlocks the wallet, and a stranger's doesn't", async ({ openWallet }) => {
  const page = await openWallet();
  const { setOwner } = await addFinger(page);
  // Not awaited yet, because the offer to use the finger appears while the restore is still
  // running and has to be answered first.
  const restored = restoreWallet(page);
  await press(page, 'Turn on');
  await restored;
  await page.reload();
  // No PIN is typed and no button pressed after the reload, so the finger alone must open the
  // wallet.
  await homeTab(page).waitFor();

  // Set before the reload, because the wallet asks for the finger as soon as it starts.
  await setOwner(false);
  await page.reload();
  const fingerprint = page.getByRole('button', { name: 'Unlock with biometrics' });
  await fingerprint.click();
  await saveScreenshot(page, 'lock-finger');
  expect(await homeTab(page).count()).toBe(0);
  // After a refused finger, the PIN must remain a way in.
  await typePin(page);
  await homeTab(page).waitFor();
});

// The two faults differ: a 503 is an answer that arrives, while with "hang" the wallet itself has
// to stop waiting before it can show the error.
test.for([new Reply(503), 'hang'] as const)(
  'the privacy policy can only be accepted when its text has been loaded: %o',
  async (fault, { openWallet, sandbox, errors }) => {
    // Must precede `openWallet`, because the policy is requested at the first start.
    sandbox.steer('/cms', fault);
    const page = await openWallet();
    await page.getByText(/^Error when trying to load the Privacy Policy/).waitFor();
    await saveScreenshot(page, 'policy-missing');
    expect(await page.getByRole('button', { name: 'Continue' }).isDisabled()).toBe(true);
    sandbox.release();
    await press(page, 'Try again');
    await page.getByText('Pelora keeps your keys on your phone').waitFor();
    await acceptPolicy(page);
    await page.getByText('Welcome to Pelora').waitFor();
    errors.length = 0;
  },
);
