/*
 * Checks the layout that results from `open`, `push` and `leave`, without drawing screens. The
 * layout and the waiting times for repeated taps outlast a test, so each test begins with a new
 * root and a clock that has moved on.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { canLeave, currentLayout, leave, setRoot, showModal } from '@/platform/navigation/navigation';
import { open, push } from './open';

const modals = () => currentLayout().modals.map(({ stack }) => stack.map(({ id }) => id));

vi.useFakeTimers();
beforeEach(async () => {
  vi.advanceTimersByTime(1_000);
  await setRoot([{ id: 'home', name: 'home', props: {} }]);
});

test('quick taps open only one screen: each tap restarts the time in which others are ignored, separately for single screens and stacks', () => {
  // The single screens are opened at 0, 100, 550, 1000 and 1600 ms. The fourth is still ignored,
  // 450 ms after the third, although the first was long ago. The fifth comes 600 ms after the
  // fourth and opens.
  for (const [name, wait] of [
    ['send', 100],
    ['insertAccount', 450],
    ['transactiondetail', 450],
    ['createAccount', 600],
    ['QRCodePayment', 0],
  ] as const) {
    open(name, {} as never);
    vi.advanceTimersByTime(wait);
  }
  open('StakingHome');
  expect(modals()).toEqual([['Pelora.send.modal'], ['Pelora.QRCodePayment.modal'], ['Component-Pelora.StakingHome']]);
});

test('going back closes a screen only if it is the topmost one, and never the root', async () => {
  open('StakingHome');
  const home = 'Component-Pelora.StakingHome';
  const account = 'Component-Pelora.StakingWithdraw';
  await push(home, 'StakingWithdraw');
  await push(home, 'StakingWithdraw');
  expect(modals(), 'a screen that is pushed twice is on the stack once').toEqual([[home, account]]);
  await leave(home);
  expect(modals()).toEqual([[home, account]]);
  // Both calls start while the account screen is on top. The second mustn't close the screen below
  // it.
  await Promise.all([leave(account), leave(account)]);
  expect(modals()).toEqual([[home]]);
  await showModal({ id: 'over', stack: [{ id: 'over', name: 'send', props: {} }] });
  // What counts is the top of the screen's own stack, so this one closes although another modal
  // covers it.
  await leave(home);
  expect(modals()).toEqual([['over']]);
  await leave('home');
  expect(currentLayout().root).toHaveLength(1);
  expect(canLeave('over')).toBe(true);
  expect(canLeave('home')).toBe(false);
  expect(canLeave('gone')).toBe(false);
});
