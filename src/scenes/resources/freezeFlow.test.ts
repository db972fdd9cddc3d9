/*
 * Runs the freeze and unfreeze forms against a sandboxed TRON chain, from filling in a form to the
 * broadcast and the account's resulting state. The forms, the app's store and the chain are used
 * together: a form yields a payload through `onConfirm`, and `confirm` passes that payload to the
 * operation that sends it. Each test gets a new funded wallet, while the store, the chain and its
 * clock are shared, so the tests count requests as differences and reset the contact.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN } from '@wallet-sdk/coins';
import { afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { speedUpTimers } from '@/services/testing';
import { sleep } from '@/utils/time';
import type { FreezePayload } from '../shared/tronOperation';

vi.stubGlobal('navigator', { onLine: true });
/**
 * Has to be running before the app's modules load. They are therefore imported dynamically below,
 * since static imports would be evaluated first.
 */
const sandbox = await startWalletSandbox({ startingCoins: false });
const { typePins } = await import('@/navigation/testing');
const { createFreeze, freezeButton } = await import('./freezeFlow');
const { createUnfreeze, unfreezeRows } = await import('./unfreezeFlow');
const { createTronOperation } = await import('../shared/tronOperation');
const { createNewWallet } = await import('@/wallet/testing');
const { store } = await import('@/store/store');
const { syncBalance } = await import('@/store/slices/accounts');
const { noContact, setContact } = await import('@/store/slices/addressbook');

const PIN = '482913';
const FRIEND = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
/**
 * One TRX in the chain's smallest unit, so the 500_500_000n funded below is 500.5 TRX.
 */
const TRX = 1_000_000n;
const DAY = 86_400_000;
const BROADCAST = '/node/tron/wallet/broadcasthex';
const { chains } = sandbox;
const family = COIN.TRX;
let address: string;

/**
 * Sets the chain's clock back by four days. So TRX that are frozen now can be unfrozen as soon as a test advances it to
 * the present.
 */
sandbox.clock.set(Date.now() - 4 * DAY);

// Puts the friend's address on the chain, as the receiver check rejects an address that it can't
// find there.
beforeAll(() => chains.fund('TRX', FRIEND, 1n));
beforeAll(speedUpTimers);
beforeEach(async () => {
  address = (await createNewWallet(PIN, 'TRX')).TRX;
  chains.fund('TRX', address, 500_500_000n);
  // `createFreeze` takes its first balance from the store, so the funded amount must be there
  // before a test fills in the form.
  await store.dispatch(syncBalance(address, family, String(family), { forceUpdate: true }));
});
typePins(PIN);
// The contact lives in the shared store and would otherwise still be the receiver in the next
// test.
afterEach(() => store.dispatch(setContact(noContact)));

const choose = (receiver: string) => store.dispatch(setContact({ ...noContact, address: receiver }));

function fill(amount: string, isForAnother = false, isWatchOnly = false) {
  const onConfirm = vi.fn<(payload: FreezePayload) => void>();
  const freezing = createFreeze({ family, address, isWatchOnly, onConfirm });
  // Needed before `next` for another account: a form that isn't open drops the result of the
  // receiver check. Closing it also ends the balance retries.
  const close = freezing.open();
  onTestFinished(close);
  freezing.changeAmount(amount);
  if (isForAnother) freezing.toggleReceiver();
  return { freezing, onConfirm, close };
}

// A null receiver freezes for the account itself, while an empty one switches to another account
// without choosing a contact.
test.each<[string, amount: string, receiver: string | null, isWatchOnly: boolean, isReady: boolean]>([
  ['all whole TRX of the balance', '500', null, false, true],
  ['more than the balance', '501', null, false, false],
  ['nothing', '0', null, false, false],
  ["a watch-only account's TRX", '5', null, true, false],
  ['for another account', '5', FRIEND, false, true],
  ['for another account that is not chosen yet', '5', '', false, false],
  ['for an invalid address', '5', 'T123', false, false],
  ['for an address that does not exist on the chain yet', '5', 'TCc7PhZZ9Por46XLjikvTAuHd9WoZCVqCZ', false, false],
])(
  'freezing %s can be confirmed only if the chain will accept it',
  async (_, amount, receiver, isWatchOnly, isReady) => {
    const { freezing, onConfirm } = fill(amount, receiver !== null, isWatchOnly);
    if (receiver) choose(receiver);
    await freezing.next();
    // An empty or null receiver adds no `delegateTo`.
    const payload = { amount, ...(receiver && { delegateTo: receiver }) };
    expect(onConfirm.mock.calls).toMatchObject(isReady ? [[payload]] : []);
  },
);

test('a user who leaves the form while the receiver is being checked is not taken to the confirmation', async () => {
  const { freezing, onConfirm, close } = fill('5', true);
  choose(FRIEND);
  // Not awaited on purpose: `next` runs up to the receiver check and pauses there, so the form
  // closes before the answer is handled.
  const checked = freezing.next();
  close();
  await checked;
  expect(onConfirm).not.toHaveBeenCalled();
});

test("a user who freezes TRX for another account can't choose the same account", async () => {
  const { freezing, onConfirm } = fill('5', true);
  choose(address);
  await freezing.next();
  expect(onConfirm).not.toHaveBeenCalled();
  // `isToOneself` is true only because 5 TRX is affordable; with an unusable amount the button
  // would be disabled without that error.
  expect(freezeButton(freezing.get(), address)).toEqual({ isToOneself: true, disabled: true });
});

/**
 * Confirms the operation three times: twice at the start, and once after the result has arrived. The operation must
 * still be sent only once.
 */
async function confirm(payload: FreezePayload) {
  const onOutcome = vi.fn<Parameters<typeof createTronOperation>[0]>();
  const operation = createTronOperation(onOutcome);
  // Earlier tests have broadcast too, so only the increase counts.
  const before = sandbox.requests(BROADCAST).length;
  operation.confirm(payload);
  operation.confirm(payload);
  await vi.waitFor(() => expect(onOutcome).toHaveBeenCalled());
  await operation.confirm(payload);
  // A quarter of a second of real time or more, in which a second operation would reach the network.
  await sleep(5_000);
  expect(onOutcome).toHaveBeenCalledOnce();
  return { outcome: onOutcome.mock.lastCall?.[0], sent: sandbox.requests(BROADCAST).length - before };
}

test('confirmed TRX are frozen only once, and can be unfrozen after their lock time', async () => {
  const { freezing, onConfirm } = fill('', true);
  // A quarter of 500.5 is 125.125, which is rounded down to 125 whole TRX.
  freezing.changeToShare(0.25);
  freezing.chooseResource('ENERGY');
  choose(FRIEND);
  chains.fund('TRX', FRIEND, TRX);
  await freezing.next();
  const { outcome, sent } = await confirm(onConfirm.mock.lastCall?.[0] as FreezePayload);
  expect(outcome).toMatchObject({ totalFailed: 0, transaction: { type: 11, amount: 125 } });
  expect(sent).toBe(1);
  // Read again after the unfreeze and extended by hand below, so this has to be the chain's live
  // record and not a copy.
  const account = chains.tron.account(address);
  expect(account?.frozen).toMatchObject([{ resource: 'ENERGY', amount: 125n * TRX, receiver: FRIEND }]);

  sandbox.clock.advance(4 * DAY);
  const onUnfreeze = vi.fn<(payload: FreezePayload) => void>();
  const unfreezing = createUnfreeze({ family, address, onConfirm: onUnfreeze });
  await unfreezing.load();
  unfreezing.chooseResource('ENERGY');
  // Nothing is selected yet, so this must do nothing.
  unfreezing.next();
  expect(onUnfreeze).not.toHaveBeenCalled();
  // Without an own freeze the only row is the delegated one, with its index "0" as id.
  const [row] = unfreezeRows(unfreezing.get(), undefined);
  unfreezing.choose(row?.id as string);
  unfreezing.next();
  await confirm(onUnfreeze.mock.lastCall?.[0] as FreezePayload);
  expect(account?.frozen).toEqual([]);

  // Still locked for a day. It takes the same position in the list, so the old id "0" selects it.
  account?.frozen.push({ resource: 'ENERGY', amount: TRX, expires: Date.now() + DAY, receiver: FRIEND });
  // Loading also clears the selection; otherwise choosing the same id again would deselect it.
  await unfreezing.load();
  unfreezing.choose(row?.id as string);
  unfreezing.next();
  expect(onUnfreeze).toHaveBeenCalledOnce();
});

test.each([
  [
    'is refused is shown as failed',
    new Reply(200, { code: 'CONTRACT_VALIDATE_ERROR', message: 'no' }),
    { totalFailed: 1, transaction: null },
  ],
  [
    'gets no answer is shown as unconfirmed',
    new Reply(503),
    { totalFailed: 0, isUnconfirmed: true, transaction: { amount: 5 } },
  ],
])('a freeze whose broadcast %s', async (_, fault, expected) => {
  // The leading zero is dropped, so the form holds "5".
  const { freezing, onConfirm } = fill('05');
  await freezing.next();
  sandbox.steer(BROADCAST, fault);
  const { outcome } = await confirm(onConfirm.mock.lastCall?.[0] as FreezePayload);
  expect(outcome).toMatchObject(expected);
});

test('TRX that arrive while the form is open can be frozen, even if there was no connection at first', async () => {
  sandbox.steer('/', new Reply(503));
  // The chain now has 5500.5 TRX, but the store still says 500.5, so 5000 is unaffordable until a
  // refresh succeeds.
  chains.fund('TRX', address, 5000n * TRX);
  const before = sandbox.requests('/node/tron').length;
  const { freezing } = fill('5000');
  const isReady = () => !freezeButton(freezing.get(), null).disabled;
  // Waits for a refresh to be attempted, so that the next check doesn't pass merely because
  // nothing was tried yet.
  await vi.waitFor(() => expect(sandbox.requests('/node/tron').length).toBeGreaterThan(before));
  expect(isReady()).toBe(false);
  sandbox.release();
  await vi.waitFor(() => expect(isReady()).toBe(true));
});
