/*
 * Opens modals and stacks through the navigation module itself and reads the outcome back from its
 * layout as lists of ids, one inner list for each modal. Fake timers drive the wait between taps.
 * That wait outlasts a test, so the clock moves on before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { currentLayout, setRoot } from '@/platform/navigation/navigation';
import { modalScene, openStackModal } from './navigation';

const modals = () => currentLayout().modals.map(({ stack }) => stack.map(({ id }) => id));
const top = () =>
  currentLayout().modals.at(-1)?.stack.at(-1)?.props as Record<string, (...given: unknown[]) => Promise<void>>;

vi.useFakeTimers();
beforeEach(async () => {
  vi.advanceTimersByTime(1_000);
  await setRoot([{ id: 'home', name: 'home', props: {} }]);
});

test('a double tap opens one screen; every tap starts the wait anew', () => {
  // The taps fall at 0, 100, 550, 1,000 and 1,600 ms. 'c' comes 550 ms after 'a' but 450 after
  // 'b', so it is still swallowed; 'e' has 600 ms of quiet before it. 'f' follows at once, since
  // stacks have a wait of their own.
  for (const [name, wait] of [
    ['a', 100],
    ['b', 450],
    ['c', 450],
    ['d', 600],
    ['e', 0],
  ] as const) {
    modalScene(name);
    vi.advanceTimersByTime(wait);
  }
  openStackModal('f');
  expect(modals()).toEqual([['a.modal'], ['e.modal'], ['Component-f']]);
});

test("a modal's way back closes it, then tells the caller", async () => {
  const goBack = vi.fn(() => expect(modals()).toEqual([]));
  modalScene('send', { goBack });
  await top().goBack?.('sent', 1);
  expect(goBack).toHaveBeenCalledWith('sent', 1);
});

test('on a stack, back leads to the first screen, whose way back closes the stack', async () => {
  openStackModal('staking');
  const root = top();
  await root.navigate?.('details', {} as never);
  await root.navigate?.('details', {} as never);
  expect(modals()).toEqual([['Component-staking', 'Component-details']]);
  await root.navigate?.('more', {} as never);
  const { goBack } = top();
  await Promise.all([goBack?.(), goBack?.()]);
  expect(modals(), 'a second press closes nothing more').toEqual([['Component-staking', 'Component-details']]);
  await top().goBack?.();
  expect(modals()).toEqual([['Component-staking']]);
  await top().goBack?.();
  expect(modals()).toEqual([]);
});
