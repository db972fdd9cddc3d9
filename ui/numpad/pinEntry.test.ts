/*
 * Runs the PIN entry against a fake clock and tests that stay pending until they are answered by
 * hand, so that typing, waiting and closing can happen at an exact moment. The callbacks write to
 * `calls`, which shows their order as well as their number. `calls` and `answers` are shared by
 * the tests and emptied before each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createPinEntry } from './pinEntry';

const calls: string[] = [];
/**
 * Resolvers of the PIN tests still running, oldest first.
 */
const answers: ((isRight: boolean) => void)[] = [];

function open(shouldDoubleCheck = false) {
  const entry = createPinEntry({
    shouldDoubleCheck,
    testInput: (pin) => {
      calls.push(`test ${pin}`);
      return new Promise((answer) => answers.push(answer));
    },
    onSuccess: (pin) => calls.push(`success ${pin}`),
    onRefused: () => calls.push('refused'),
    onFailed: (error) => calls.push(String(error)),
  });
  entry.open();
  // `press` can be passed on its own because it works on variables of its closure, not on `this`.
  const type = (digits: string) => [...digits].forEach(entry.press);
  return { ...entry, type };
}
/**
 * Advancing by 0 lets the code after `await testInput` run before the expectations are checked.
 */
const answer = async (isRight: boolean) => {
  answers.shift()?.(isRight);
  await vi.advanceTimersByTimeAsync(0);
};
/**
 * The default equals `CHECK_DELAY`, just long enough for a complete PIN to be checked.
 */
const wait = (time = 500) => vi.advanceTimersByTimeAsync(time);

beforeEach(() => {
  vi.useFakeTimers();
  calls.length = 0;
  answers.length = 0;
});
afterEach(() => vi.useRealTimers());

test('a PIN is tested and accepted only once, after its last digit was corrected', async () => {
  const entry = open();
  // The seventh digit is dropped, which leaves 012345. Deleting the 5 and typing 9 makes 012349.
  entry.type('0123457');
  await wait(400);
  // Comes 100 ms before the check and has to cancel it.
  entry.delete();
  await wait();
  expect(calls).toEqual([]);
  entry.press('9');
  // The delay counts from the corrected digit, not from the first time the PIN was complete.
  await wait(499);
  expect(calls).toEqual([]);
  await wait(1);
  // While the PIN is being tested, neither typed digits nor a PIN from biometric unlock start a second test.
  entry.type('111111');
  entry.submitBiometricPin('222222');
  await wait();
  await answer(true);
  entry.type('333333');
  entry.submitBiometricPin('444444');
  await wait();
  expect(calls).toEqual(['test 012349', 'success 012349']);
});

test('after a wrong PIN the digits are cleared, and another PIN can be typed', async () => {
  const entry = open();
  entry.type('111111');
  await wait();
  await answer(false);
  expect(calls).toEqual(['test 111111', 'refused']);
  expect(entry.get().digits).toEqual([]);
  entry.type('222222');
  await wait();
  await answer(true);
  expect(calls.at(-1)).toBe('success 222222');
});

test('onSuccess is not called after the screen was closed', async () => {
  const entry = open();
  entry.type('111111');
  await wait();
  // Closes while the test is running, so the positive answer arrives too late to count.
  entry.close();
  await answer(true);
  entry.submitBiometricPin('111111');
  expect(calls).toEqual(['test 111111']);
});

test('a new PIN is tested only after it was typed twice', async () => {
  const entry = open(true);
  entry.submitBiometricPin('999999');
  entry.type('11111');
  await wait();
  expect(entry.get().isDoubleChecking).toBe(false);
  entry.type('1');
  await wait();
  expect(entry.get()).toMatchObject({ isDoubleChecking: true, digits: [] });
  // Differs from the first entry, so it is refused without reaching `testInput`. The first entry,
  // 111111, stays in force until `startOver`.
  entry.type('222222');
  await wait();
  expect(calls).toEqual(['refused']);
  expect(entry.get().digits).toEqual([]);

  entry.startOver();
  expect(entry.get().isDoubleChecking).toBe(false);
  for (const pin of ['333333', '333333']) {
    entry.type(pin);
    await wait();
  }
  await answer(true);
  expect(calls).toEqual(['refused', 'test 333333', 'success 333333']);
});
