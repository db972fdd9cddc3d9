// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { act } from 'react';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';

// Only `ios` uses the queue. On any other system, `useTurn` and `openInTurn` would open everything
// at once.
vi.mock('../device', () => ({ deviceOS: 'ios' }));
const { InSight, openInTurn, reportTouch: tellTouch, useTurn } = await import('./windows');

/**
 * The queue waits in steps of 100 ms, and each timer is created only after the previous promise
 * has resolved. So the timers must be advanced asynchronously.
 */
const pass = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

beforeAll(() => void vi.useFakeTimers());
afterAll(() => void vi.useRealTimers());
beforeEach(async () => {
  // All tests use the same queue. This lets the windows of the last test disappear.
  await pass(10_000);
  turns = {};
});

test('a share sheet that never reports that it was closed blocks other windows only until the user touches the wallet', async () => {
  openInTurn(() => new Promise(() => {}));
  const open = vi.fn(async () => 'opened');
  const next = openInTurn(open);
  await pass(60_000);
  expect(open).not.toHaveBeenCalled();
  tellTouch();
  // Covers the 600 ms of closing time and the 200 ms that the next entry waits before it opens.
  await pass(1000);
  expect(await next).toBe('opened');
});

let turns: Record<string, ReturnType<typeof useTurn>> = {};
function Window({ name }: { name: string }) {
  turns[name] = useTurn(true);
  return null;
}

test('a window that an iPhone failed to open is tried again when the screen of the next window is closed', async () => {
  const { render } = renderer();
  const shown = () => Object.entries(turns).flatMap(([name, { isShown }]) => (isShown ? [name] : []));
  await render([<Window key="1" name="first" />, <Window key="2" name="second" />]);
  await pass(100);
  expect(shown()).toEqual(['first']);
  // `first` never calls `onShow`. After 3000 ms it goes to the end of the queue, and 600 ms later
  // `second` gets its turn.
  await pass(4000);
  expect(shown()).toEqual(['second']);
  // Must come within 3000 ms of the opening, or `second` would lose its turn, too.
  turns.second?.onShow();
  await pass(10_000);
  expect(shown()).toEqual(['second']);

  await render([<Window key="1" name="first" />]);
  // An unmounted window no longer updates its entry, which would still say that it is shown.
  delete turns.second;
  await pass(1000);
  expect(shown()).toEqual(['first']);
});

test('a window on a covered screen blocks no other window, and appears when its screen is visible again', async () => {
  const { render } = renderer();
  const show = (isCovered: boolean) =>
    render([
      <InSight key="1" value={!isCovered}>
        <Window name="covered" />
      </InSight>,
      isCovered && <Window key="2" name="above" />,
    ]);
  await show(true);
  await pass(10);
  // A window that isn't in sight never enters the queue, so `above` needn't wait for it.
  expect(turns.covered?.isShown).toBe(false);
  expect(turns.above?.isShown).toBe(true);
  turns.above?.onShow();
  await show(false);
  await pass(2000);
  expect(turns.covered?.isShown).toBe(true);
});
