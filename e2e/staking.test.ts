/**
 * Tests for staking, from the first stake to the withdrawal. To let days pass, the tests move the clocks of the wallet
 * and of the chains forward.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import type { Sandbox } from '../sandbox';
import { Reply } from '../sandbox/types';
import { ZEL_ADDRESS, ZEL_SR_ADDRESS } from '../src/config/tokens';
import { checkAccessibility, saveScreenshot } from './harness';
import { confirmWithPin, openBalance, press, pressBack, see, shown, typePin } from './steps';
import { test } from './wallet';

const OWN = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
const SECOND = 1000;
const DAY = 86_400 * SECOND;
/**
 * The chain counts TRX and ZEL in millionths, as bigints: 120 TRX are 120,000,000n.
 */
const UNIT = 1_000_000n;
const BROADCAST = '/node/tron/wallet/broadcasthex';

test.beforeAll(({ wallet }) => wallet.page.clock.install());

/**
 * Both clocks must move by the same time. Otherwise the wallet could offer an operation that the
 * chain still refuses, or the reverse. The chain goes first, so that timers which fire in the page
 * already find it at the later time.
 */
async function pass(page: Page, { clock }: Sandbox, time: number) {
  clock.advance(time);
  await page.clock.fastForward(time);
}

/** Opens a staking operation as soon as its button says that the operation is available. */
async function choose(page: Page, operation: string) {
  // `and` requires one element to match both locators. The pattern ends with `$`, so a button
  // named "Available in ≃ 24 hours" doesn't match, and the click waits until the waiting time is
  // over.
  await shown(page, `staking-${operation}-button`)
    .and(page.getByRole('button', { name: /Available$/ }))
    .click();
  await shown(page, 'staking-confirm-button').waitFor();
}

async function stake(page: Page, amount: string) {
  await checkAccessibility(page, 'staking');
  await shown(page, 'staking-stake-button').click();
  // The amount is typed to the page and not into a field, so the keypad has to be there first. The
  // function stops at the confirmation screen, where `confirm` continues.
  await shown(page, 'container-key-pad').waitFor();
  await page.keyboard.type(amount);
  await checkAccessibility(page, 'staking-amount');
  await shown(page, 'staking-next-button').click();
}

/**
 * Confirms an operation with a double tap, which must submit it only once. Waits until the result has closed
 * automatically and the staked amounts have been fetched again.
 */
async function confirm(page: Page, sandbox: Sandbox, outcome = 'SUCCESS') {
  await checkAccessibility(page, 'staking-confirmation');
  await shown(page, 'staking-confirm-button').dblclick();
  await confirmWithPin(page);
  await see(page, outcome);
  // The first five seconds let the result close, and the second five, after both screens are gone,
  // let the amounts be fetched. Each call therefore moves the clocks by ten seconds in total.
  await pass(page, sandbox, 5 * SECOND);
  await page.getByText(outcome, { exact: true }).waitFor({ state: 'detached' });
  await shown(page, 'staking-confirm-button').waitFor({ state: 'detached' });
  await pass(page, sandbox, 5 * SECOND);
}

/**
 * Returns the account object of the simulated chain itself. Tests see later changes in it, and can
 * write to it to change what the chain holds.
 */
const tronAccount = ({ chains }: Sandbox) => {
  chains.balance('TRX', OWN);
  const account = chains.tron.account(OWN);
  if (!account) throw new Error('The account is not on the chain');
  return account;
};

test('ZEL is staked, claimed, unstaked and withdrawn, each only once and not too early', async ({
  page,
  sandbox,
  errors,
}) => {
  const held = () => sandbox.chains.balance('TRX', OWN, ZEL_ADDRESS);
  const before = held();
  await page
    .getByRole('button', { name: 'Stake your coins and earn every day' })
    .filter({ visible: true })
    .first()
    .click();
  await shown(page, 'home-tokenItem-1-1').click();
  await stake(page, '3650');
  // One ZEL a day for 3,650 ZEL makes 365 a year, which is 10 percent. The claim after four days
  // relies on this rate.
  await see(page, '+ 1.00 ZEL');
  await confirm(page, sandbox);
  expect(before - held()).toBe(3650n * UNIT);
  await shown(page, 'staking-staked').getByText('3,650.00').waitFor();
  await see(page, /Available in ≃ 24 hours/);

  await pass(page, sandbox, 4 * DAY);
  await choose(page, 'claim');
  // The node refuses the transaction with status 200, so the failure can only be seen in the body
  // of the reply.
  sandbox.steer(BROADCAST, new Reply(200, { code: 'BANDWITH_ERROR', message: 'Account resource insufficient error.' }));
  await confirm(page, sandbox, 'OPS! FAILED');
  sandbox.release();
  // The refused claim has changed nothing on the chain, and the operation must be available again
  // for a second attempt.
  expect(before - held()).toBe(3650n * UNIT);
  await choose(page, 'claim');
  await confirm(page, sandbox);
  // The stake took 3,650 ZEL, and the claim gave some back. If the balance is now 3,646 below the
  // start, 4 were claimed. The division below drops the fraction that the extra seconds in
  // `confirm` add.
  const claimed = 3650n * UNIT - (before - held());
  expect(Number(claimed / UNIT)).toBe(4);

  await choose(page, 'unfreeze');
  await confirm(page, sandbox);
  await see(page, /Available in ≃ 7 Days/);
  // Staking more while the seven days are running brings up a notice, which has to be accepted.
  await shown(page, 'staking-stake-button').click();
  await press(page, 'OK, I understand');

  await pass(page, sandbox, 7 * DAY);
  await choose(page, 'withdraw');
  await confirm(page, sandbox);
  // At least this much, because the stake may have earned a little more after the claim.
  expect(held()).toBeGreaterThanOrEqual(before + claimed);
  await shown(page, 'staking-staked').getByText('0.00').waitFor();
  expect(errors).toEqual([]);
});

test("the interest rate isn't shown as 0 while the stake can't be loaded", async ({ page, sandbox }) => {
  // The request gets no answer at all, so the stake stays in its loading state instead of failing.
  sandbox.steer('GET /zel-staking/wallet', 'hang');
  await page
    .getByRole('button', { name: 'Stake your coins and earn every day' })
    .filter({ visible: true })
    .first()
    .click();
  await shown(page, 'home-tokenItem-1-1').click();
  await see(page, 'APR: -');
});

test("staked TRX votes for the wallet's own representative, and a withdrawal that fails in part says what is missing", async ({
  page,
  sandbox,
}) => {
  const account = tronAccount(sandbox);
  await openBalance(page, 'TRX');
  await shown(page, 'balance-staking-button').click();
  await stake(page, '120');
  await confirm(page, sandbox);
  // Each staked TRX gives one vote. Arrays must match in length too, so this also proves that
  // there is exactly one frozen part and one vote.
  expect(account).toMatchObject({
    frozen: [{ resource: 'ENERGY', amount: 120n * UNIT }],
    votes: [{ address: ZEL_SR_ADDRESS, count: 120 }],
  });
  await shown(page, 'staking-staked').getByText('120.00').waitFor();
  await pressBack(page);
  await shown(page, 'balance-transaction-list-item-0').getByText(/vote/i).waitFor();

  const [energy] = account.frozen;
  if (!energy) throw new Error('Nothing is frozen');
  // Adds a second frozen part directly on the chain. It copies the expiry of the first, so both
  // can be withdrawn together: 120 + 30 = 150 TRX.
  const bandwidth = { ...energy, resource: 'BANDWIDTH' as const, amount: 30n * UNIT };
  account.frozen = [energy, bandwidth];
  await shown(page, 'balance-staking-button').click();
  await see(page, /Available in ≃ 3 Days/);
  await pass(page, sandbox, 4 * DAY);
  await choose(page, 'withdraw');
  await see(page, '150');
  // Meanwhile, the user has frozen the TRX again from another phone. So this part of the withdrawal must fail.
  account.frozen = [{ ...energy, expires: energy.expires + 30 * DAY }, bandwidth];
  await confirm(page, sandbox, 'TRANSACTION SUBMITTED TO NETWORK!');
  await see(page, /^120 TRX could not be withdrawn/);
  // The part of 30 TRX is gone and the other remains, so the failure of one part didn't stop the
  // other.
  expect(account.frozen).toMatchObject([{ resource: 'ENERGY' }]);
});

test('TRX whose staking was interrupted is shown, and can vote without being frozen again', async ({
  page,
  sandbox,
}) => {
  const account = tronAccount(sandbox);
  // Removes what an earlier test may have left in the account. The wait for one frozen part below
  // needs to start from none.
  Object.assign(account, { frozen: [], votes: [] });
  const openTRX = async () => {
    await openBalance(page, 'TRX');
    await shown(page, 'balance-staking-button').click();
  };
  await openTRX();
  await stake(page, '120');
  // Without this reply the wallet can't learn that the freezing was confirmed, so it doesn't get
  // as far as the vote. `confirm` can't be used here, because it would wait for a result that
  // doesn't come.
  sandbox.steer('/node/tron/wallet/gettransactioninfobyid', 'hang');
  await shown(page, 'staking-confirm-button').click();
  await confirmWithPin(page);
  // The reload must wait until the chain holds the frozen TRX. The route is released only after
  // the reload, or else the old page could still send the vote.
  await expect.poll(() => account.frozen.length).toBe(1);
  await page.reload();
  sandbox.release();
  await typePin(page);

  await openTRX();
  await see(page, /^These TRX are frozen, but not used for voting/);
  await saveScreenshot(page, 'staking-without-vote');
  await shown(page, 'staking-vote-button').filter({ hasText: '120 TRX' }).click();
  await see(page, 'These TRX are already frozen. This step only votes with them.');
  await confirm(page, sandbox);
  // Still a single part of 120 TRX: a second freeze would have changed the amount or added another
  // part.
  expect(account).toMatchObject({
    frozen: [{ resource: 'ENERGY', amount: 120n * UNIT }],
    votes: [{ address: ZEL_SR_ADDRESS, count: 120 }],
  });
  await shown(page, 'staking-staked').getByText('120.00').waitFor();
  await shown(page, 'staking-vote-button').waitFor({ state: 'detached' });
});
