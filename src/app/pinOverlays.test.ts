/*
 * Plays a user who leaves, returns or enters a PIN: it feeds app states to the handler, then calls
 * the props that the overlay in the layout was given, as the PIN screen would. Only Date is faked,
 * so an absence is a jump of the clock, while timers run for real.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { currentLayout, registerComponent } from '@/platform/navigation/navigation';
import { scenes } from '@/scenes/scenes';
import type { PinModalOptions } from '@/store/openers';
import { statusStore } from '@/wallet/status/statusStore';
import { handleAppStateChange, lockPinModal, pinModal } from './pinOverlays';

vi.mock('react-native', () => ({ Keyboard: { dismiss: vi.fn() }, Platform: { OS: 'web' } }));
vi.mock('@/platform/orientation', () => ({ currentOrientation: async () => 'PORTRAIT' }));
vi.mock('@/platform/appState', () => ({}));
vi.stubGlobal('requestAnimationFrame', (draw: () => void) => setTimeout(draw));
vi.useFakeTimers({ toFake: ['Date'] });
registerComponent(scenes.pinID, () => null);

type Shown = Required<PinModalOptions> & { onSuccess(pin: string): Promise<void>; goBack(): Promise<void> };
const overlays = () => currentLayout().overlays.map(({ id }) => id);
const shown = (id: string) => currentLayout().overlays.find((overlay) => overlay.id === id)?.props as unknown as Shown;
const OPERATION = 'corvane.pin';
const LOCK = 'corvane.background.pin';

const goAway = async (milliseconds: number) => {
  handleAppStateChange('background');
  vi.setSystemTime(Date.now() + milliseconds);
  handleAppStateChange('active');
  // The handler doesn't wait for the lock to open. These 5 ms let the overlay appear and the
  // stubbed animation frame, a plain setTimeout, cancel an open operation.
  await new Promise((resolve) => setTimeout(resolve, 5));
};

beforeEach(async () => {
  statusStore.alwaysAskPin = true;
  // Leaving through goBack also clears the overlay's request. A lock that still had one would keep
  // the next absence from locking.
  for (const id of overlays()) await shown(id).goBack();
});

// 19,999 and 20,000 lie on either side of the limit, which itself counts as long.
test.each([
  ['a short while', 19_999, true, []],
  ['long', 20_000, true, [LOCK]],
  ['long, with the lock switched off', 60_000, false, []],
  ['while the clock was set back', -3_600_000, true, [LOCK]],
])('away %s', async (_, milliseconds, isOn, expected) => {
  statusStore.alwaysAskPin = isOn;
  await goAway(milliseconds);
  expect(overlays()).toEqual(expected);
});

test('the lock wins over an operation, which hears that it was cancelled; a second absence adds no second lock', async () => {
  const [onCancel, onSuccess] = [vi.fn(), vi.fn()];
  await pinModal({ onCancel, onSuccess });
  const late = shown(OPERATION);
  await goAway(30_000);
  await goAway(30_000);
  expect(overlays()).toEqual([LOCK]);
  expect(onCancel).toHaveBeenCalledOnce();
  // These props date from before the lock. Cancelling has set the operation's request to null, so
  // the answer is dropped before it reaches onSuccess.
  await late.onSuccess('482913');
  expect(onSuccess, 'a PIN that was still being checked').not.toHaveBeenCalled();
});

test('one operation at a time, and another one whatever became of the last', async () => {
  const onSuccess = vi.fn(() => {
    throw new Error('The caller has a fault');
  });
  // The first call notes its request before it waits for anything, so the second already finds
  // one.
  await Promise.all([pinModal({ onSuccess }), pinModal()]);
  expect(overlays()).toEqual([OPERATION]);
  await shown(OPERATION).onSuccess('482913');
  expect([overlays(), onSuccess.mock.calls]).toEqual([[], [['482913']]]);
  await pinModal();
  expect(overlays()).toEqual([OPERATION]);
});

test('the lock is left by the PIN alone, then the wallet goes on', async () => {
  const onSuccess = vi.fn();
  await lockPinModal({ onSuccess });
  expect(shown(LOCK).shouldGoBack).toBe(false);
  await shown(LOCK).onSuccess('482913');
  expect([overlays(), onSuccess.mock.calls]).toEqual([[], [['482913']]]);
});
