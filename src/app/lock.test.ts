/*
 * Tests when the wallet locks itself after an absence, and how the lock and ordinary PIN requests
 * exclude each other. The tests report app states by hand, move the clock, and read the open
 * overlays from the real navigation layout. A PIN is never checked here: calling an overlay's
 * `onSuccess` stands for a correct entry. The layout outlives each test, so leftover overlays are
 * closed before the next one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { lockPinModal, type PinModalOptions, pinModal } from '@/navigation/pin';
import { currentLayout } from '@/platform/navigation/navigation';
import { statusStore } from '@/wallet/status/statusStore';
import { handleAppStateChange, lockAfterAbsence } from './lock';

/**
 * Hoisted, because `vi.mock` is moved above the imports and its factory needs this object.
 */
const appState = vi.hoisted(() => ({ currentState: 'active', addEventListener: vi.fn() }));
vi.mock('react-native', () => ({ AppState: appState, Keyboard: { dismiss: vi.fn() }, Platform: { OS: 'web' } }));
vi.stubGlobal('requestAnimationFrame', (draw: () => void) => setTimeout(draw));
// Only the date is faked, so an absence lasts exactly as long as a test says, while `setTimeout`
// keeps running in real time.
vi.useFakeTimers({ toFake: ['Date'] });

const overlays = () => currentLayout().overlays.map(({ id }) => id);
/**
 * Undefined if no overlay with this id is open, in which case `typePin` does nothing.
 */
const optionsOf = (id: string) =>
  currentLayout().overlays.find((overlay) => overlay.id === id)?.props as PinModalOptions | undefined;
const typePin = (id: string) => optionsOf(id)?.onSuccess?.('482913');
const OPERATION = 'corvane.pin';
const LOCK = 'corvane.background.pin';

/**
 * Leaves the app and comes back after the given time. The short real wait at the end lets pending
 * callbacks and promises finish.
 */
const goAway = async (milliseconds: number) => {
  handleAppStateChange('background');
  vi.setSystemTime(Date.now() + milliseconds);
  handleAppStateChange('active');
  await new Promise((resolve) => setTimeout(resolve, 5));
};

beforeEach(async () => {
  statusStore.alwaysAskPin = true;
  for (const id of overlays()) await typePin(id);
});

// The limit is 20 seconds, inclusive: 19,999 ms keeps the wallet open and 20,000 ms locks it. A
// negative absence can't be measured, so it locks as well.
test.each([
  ['a short while', 19_999, true, []],
  ['long', 20_000, true, [LOCK]],
  ['long, with the lock switched off', 60_000, false, []],
  ['while the clock was set back', -3_600_000, true, [LOCK]],
])('whether the wallet is locked after the app was in the background: %s', async (_, milliseconds, isOn, expected) => {
  statusStore.alwaysAskPin = isOn;
  await goAway(milliseconds);
  expect(overlays()).toEqual(expected);
});

test('the PIN screen opens in the same moment in which the app comes back, so that nothing is drawn or requested before', () => {
  handleAppStateChange('background');
  vi.setSystemTime(Date.now() + 60_000);
  // Nothing is awaited between this call and the check, so a lock that opens only in a later task
  // would fail the test.
  handleAppStateChange('active');
  expect(overlays()).toEqual([LOCK]);
});

test('the wallet is also locked if the user left the app before the wallet had opened', () => {
  handleAppStateChange('active');
  // No event reports this change; `lockAfterAbsence` can only learn of it from `currentState`.
  appState.currentState = 'background';
  lockAfterAbsence();
  vi.setSystemTime(Date.now() + 60_000);
  // The second argument of the last `addEventListener` call is the listener that the app
  // registered.
  const [, report] = appState.addEventListener.mock.lastCall ?? [];
  report('active');
  expect(overlays()).toEqual([LOCK]);
});

test("locking the wallet cancels an open PIN request, and a wallet that is already locked isn't locked twice", async () => {
  const onCancel = vi.fn();
  const onSuccess = vi.fn();
  await pinModal({ onCancel, onSuccess });
  // Kept from before the lock, because the overlay and its options are gone afterwards.
  const late = optionsOf(OPERATION);
  await goAway(30_000);
  await goAway(30_000);
  expect(overlays()).toEqual([LOCK]);
  expect(onCancel).toHaveBeenCalledOnce();
  await late?.onSuccess?.('482913');
  expect(onSuccess, 'the check of a PIN was still running when the wallet was locked').not.toHaveBeenCalled();
});

test('only one operation can ask for the PIN at a time, and the next one can do so even if the last one has failed', async () => {
  const onSuccess = vi.fn(() => {
    throw new Error('The caller has a fault');
  });
  // Both requests start before either has finished, and the second must not open another overlay.
  await Promise.all([pinModal({ onSuccess }), pinModal()]);
  expect(overlays()).toEqual([OPERATION]);
  // Completes even though the caller's `onSuccess` throws; otherwise this line would fail the
  // test.
  await typePin(OPERATION);
  expect(overlays()).toEqual([]);
  expect(onSuccess).toHaveBeenCalledExactlyOnceWith('482913');
  await pinModal();
  expect(overlays()).toEqual([OPERATION]);
});

test('only the right PIN closes the lock', async () => {
  const onSuccess = vi.fn();
  await lockPinModal({ onSuccess });
  // The lock's overlay carries no function of its own for closing it.
  expect(currentLayout().overlays[0]?.leave).toBeUndefined();
  await typePin(LOCK);
  expect(overlays()).toEqual([]);
  expect(onSuccess).toHaveBeenCalledExactlyOnceWith('482913');
});
