/**
 * Tests for frozen TRX: freezing TRX for energy or bandwidth, voting for representatives with them, and withdrawing the
 * rewards.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import type { Sandbox } from '../sandbox';
import { Reply } from '../sandbox/types';
import { ZEL_SR_ADDRESS } from '../src/config/tokens';
import { checkAccessibility } from './harness';
import { closeResult, confirmWithPin, enterWrongPin, openBalance, see, shown } from './steps';
import { test } from './wallet';

const OWN = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
const FRIEND = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
const DAY = 86_400_000;
/**
 * A bigint, because the sandbox keeps amounts in base units. One TRX is 1,000,000 of them, so
 * `150n * TRX` is 150,000,000n.
 */
const TRX = 1_000_000n;

/**
 * The tile's name becomes part of a test id: 'freeze' presses `balance-freeze-button`, 'votes'
 * presses `balance-votes-button`.
 */
async function open(page: Page, tile: string) {
  await openBalance(page, 'TRX');
  await shown(page, `balance-${tile}-button`).click();
}

/** Returns the labels and values on the summary of an operation, without the time. */
async function readFacts(page: Page) {
  await checkAccessibility(page, 'operation');
  // Empty lines are dropped first, so that the last two lines left are the label and value of the
  // time. They would differ between runs. Without them, the withdrawn amount becomes the last
  // word, which the test for votes relies on.
  const lines = (await shown(page, 'operation-facts').innerText()).split('\n').filter(Boolean);
  return lines.slice(0, -2).join(' ');
}

/** Submits an operation with a double tap, which must send it only once, and closes the result. */
async function submit(page: Page, result = 'SUCCESS', reason?: RegExp) {
  await shown(page, 'submit-operation-button').dblclick();
  await confirmWithPin(page);
  // The reason is looked for while the result is still open, before `closeResult` dismisses it.
  if (reason) await see(page, reason);
  await closeResult(page, result);
  await shown(page, 'balance-content').waitFor();
}

/**
 * Returns the chain's own account object, not a snapshot. Tests assign `frozen` and `votes` on it
 * to prepare a state, and read the same object after an operation to see what the chain recorded.
 * An account that doesn't exist throws here, so callers needn't check for it.
 */
const accountOf = ({ chains }: Sandbox) => {
  chains.balance('TRX', OWN);
  const account = chains.tron.account(OWN);
  if (!account) throw new Error('The account is not on the chain');
  return account;
};

test('TRX is frozen for energy, only once, and the history shows it', async ({ page, sandbox }) => {
  await open(page, 'freeze');
  await shown(page, 'energy').click();
  // The leading zero must disappear: '0150' has to become 150 on the summary and 150n * TRX on the
  // chain.
  await shown(page, 'amount-freeze-input').getByRole('textbox').fill('0150');
  await checkAccessibility(page, 'freeze');
  await shown(page, 'freeze-next-button').dblclick();
  expect(await readFacts(page)).toBe(
    'From TGrLpr...EsbKsE Total to Freeze 150 Duration 3 Transaction Type Freeze Resource ENERGY',
  );
  await submit(page);
  // `toMatchObject` ignores further fields such as the expiry, but the array must have exactly one
  // entry. A second freeze from the double taps would fail here.
  expect(accountOf(sandbox).frozen).toMatchObject([{ resource: 'ENERGY', amount: 150n * TRX }]);
  await page.getByTestId('balance-transaction-list-item-0').getByText('FREEZE').waitFor();
  await page.getByTestId('balance-staking-value').first().getByText('150').waitFor();
});

test('the bandwidth of frozen TRX can go to another account, but not to the same one', async ({ page, sandbox }) => {
  // Starts from no frozen TRX, because the check at the end expects the new entry to be the only
  // one.
  accountOf(sandbox).frozen = [];
  sandbox.chains.fund('TRX', FRIEND, TRX);
  await open(page, 'freeze');
  await shown(page, '25-percentage-button').click();
  await shown(page, 'freeze-to-another-switch').click();
  // With the switch on, Next stays disabled for an empty receiver and for the user's own address.
  // The later click succeeds only once another address makes it enabled.
  expect(await shown(page, 'freeze-next-button').isDisabled()).toBe(true);
  await page.getByTestId('search-address-input').fill(OWN);
  await page.getByText('Receiver address must not be same as owner address').first().waitFor();
  expect(await shown(page, 'freeze-next-button').isDisabled()).toBe(true);
  await page.getByRole('button', { name: 'Clear' }).click();
  await page.getByTestId('search-address-input').fill(FRIEND);
  await shown(page, 'freeze-next-button').click();
  // No resource was chosen, so this also covers the preselected one. The amount is left out of the
  // check, because 25 percent depends on the balance. The 34 characters of the address appear as
  // eight groups of four and a rest of two.
  expect(await readFacts(page)).toContain(
    'To TK9c xuoM snUR HxDB 8RVN RutZ L8i4 81SJ g2 Transaction Type Freeze Resource BANDWIDTH',
  );
  await submit(page);
  expect(accountOf(sandbox).frozen).toMatchObject([{ resource: 'BANDWIDTH', receiver: FRIEND }]);
});

test('TRX can be unfrozen when its time is over, and not before', async ({ page, sandbox }) => {
  const now = sandbox.clock.now();
  // The extra 0.1 day, or 2.4 hours, keeps the remaining time above two full days while the test
  // runs, so the message stays at "2 days".
  const waiting = { resource: 'ENERGY', amount: 30n * TRX, expires: now + 2.1 * DAY } as const;
  const over = { resource: 'ENERGY', amount: 70n * TRX, expires: now - 1, receiver: FRIEND } as const;
  accountOf(sandbox).frozen = [waiting, over];
  await open(page, 'freeze');
  // Both entries are for energy, so the list that opens first is empty until energy is selected.
  await shown(page, 'unfreeze-next-button').click();
  await see(page, 'No unfreeze found');
  await shown(page, 'energy-unfreeze-button').click();
  await see(page, 'Unfreeze available in 2 days');
  expect(await page.getByRole('radio', { name: '30.00 TRX' }).isDisabled()).toBe(true);
  await page.getByRole('radio', { name: '70.00 TRX' }).click();
  await checkAccessibility(page, 'unfreeze');
  await shown(page, 'unfreeze-button').click();
  expect(await readFacts(page)).toBe(
    'From TGrLpr...EsbKsE Total to Unfreeze 70.00 To TK9c xuoM snUR HxDB 8RVN RutZ L8i4 81SJ g2 Transaction Type Unfreeze Resource ENERGY',
  );
  await submit(page);
  // `toEqual` compares whole entries: the expired one must be gone, and the waiting one must be
  // left as it was.
  expect(accountOf(sandbox).frozen).toEqual([waiting]);
});

test('the user votes for two more representatives, keeps an earlier vote, and withdraws the rewards', async ({
  page,
  sandbox,
}) => {
  const account = accountOf(sandbox);
  // Sorts a copy, because `sort` works in place and would reorder the chain's own list. The most
  // voted representative comes first and is the one shown as #1.
  const ranked = [...sandbox.chains.tron.witnesses].sort((one, other) => other.votes - one.votes);
  const first = ranked[0]?.address;
  const last = ranked.at(-1)?.address;
  if (!first || !last) throw new Error('There are no representatives');
  account.frozen = [{ resource: 'ENERGY', amount: 1000n * TRX, expires: 0 }];
  // 1000 frozen TRX give 1000 votes. With 40 already given to the last representative, 960 are
  // left for new votes.
  account.votes = [{ address: last, count: 40 }];
  await open(page, 'votes');
  await shown(page, 'vote-corvane-button').click();
  // The second 500 would make 1100, which is more than the 960 available, so it must not be added.
  // The count stays at 600, and 1000 - 40 - 600 leaves the 360 that is checked below.
  for (const key of ['500', '100', '500']) await shown(page, `vote-button-${key}`).click();
  await see(page, 'If you need more votes you can Freeze more TRX.');
  await see(page, 'VOTES REMAINING: 360');
  await checkAccessibility(page, 'vote');
  await shown(page, 'set-vote-button').click();
  await page.getByText('#1', { exact: true }).click();
  // Takes all the votes that remain, which are the 360 from above.
  await shown(page, 'vote-all-in-button').click();
  await shown(page, 'set-vote-button').click();
  await checkAccessibility(page, 'votes');
  await shown(page, 'confirm-vote-button').click();
  expect(await readFacts(page)).toMatch(
    /^From TGrLpr...EsbKsE .* 40 Votes on Pelora 600 Votes on .* 360 Total Votes 1000$/,
  );
  await submit(page);
  expect(account.votes).toEqual([
    { address: last, count: 40 },
    { address: ZEL_SR_ADDRESS, count: 600 },
    { address: first, count: 360 },
  ]);

  sandbox.clock.advance(10 * DAY);
  // Read after the clock has moved and before the withdrawal, so the difference later is the
  // reward alone.
  const before = sandbox.chains.balance('TRX', OWN);
  await shown(page, 'balance-votes-button').click();
  await page.getByRole('button', { name: /^#1 .* 360$/ }).waitFor();
  await shown(page, 'withdraw-vote-button').click();
  const amount = (await readFacts(page)).split(' ').at(-1);
  await submit(page);
  // The chain's difference is converted from base units to TRX. Three digits allow a deviation
  // below 0.0005, as the summary may show a rounded amount.
  expect(Number(sandbox.chains.balance('TRX', OWN) - before) / Number(TRX)).toBeCloseTo(Number(amount), 3);
  await shown(page, 'balance-votes-button').click();
  await page.getByText('#1', { exact: true }).waitFor();
  expect(await shown(page, 'withdraw-vote-button').isDisabled()).toBe(true);
  await page.goBack();
});

test('a wrong PIN signs nothing, and a refused operation is reported', async ({ page, sandbox }) => {
  const account = accountOf(sandbox);
  account.frozen = [];
  await open(page, 'freeze');
  await shown(page, 'amount-freeze-input').getByRole('textbox').fill('5');
  await shown(page, 'freeze-next-button').click();
  await shown(page, 'submit-operation-button').click();
  await enterWrongPin(page);
  await page.getByTestId('pin-pad-back-button').click();
  const message = 'Contract validate error : freeze v2 is open, old freeze is closed';
  // The node refuses with status 200 and an error code in the body, so the wallet has to read the
  // body to notice the failure.
  sandbox.steer('POST /node/tron/wallet/broadcast', new Reply(200, { code: 'CONTRACT_VALIDATE_ERROR', message }));
  await submit(page, 'OPS! FAILED', /^This TRON network no longer supports/);
  expect(account.frozen).toEqual([]);
});
