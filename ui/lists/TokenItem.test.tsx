// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { renderer } from '../testing';
import { TokenItem } from './TokenItem';

// The debounce of a row waits on a timer, which `vi.runAllTimers` can fire at once only if timers
// are fake.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('several quick taps open a token once, and a row that now shows another token opens that one', async () => {
  const { render, press } = renderer();
  const open = vi.fn();
  const rowOf = (name: string) => <TokenItem icon={0} name={name} testID="row" onPress={() => open(name)} />;

  await render(rowOf('BTC'));
  await press('row');
  await press('row');
  vi.runAllTimers();
  await render(rowOf('ETH'));
  await press('row');
  vi.runAllTimers();

  // A single BTC entry shows that the second tap cancelled the timer of the first.
  expect(open.mock.calls).toEqual([['BTC'], ['ETH']]);
});
