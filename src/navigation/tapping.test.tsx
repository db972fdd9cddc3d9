// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { act } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { currentLayout, setRoot } from '@/platform/navigation/navigation';
import { TapGuard } from '@/platform/navigation/TapGuard';
import { open } from './open';

test('a tap on a new screen opens the next one as soon as the new screen accepts taps', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { render } = renderer();
  await setRoot([{ id: 'home', name: 'home', props: {} }]);
  const modals = () => currentLayout().modals.length;

  open('insertAccount');
  // The guard measures its time from when it is rendered, so the fake clock must already be in
  // place.
  await render(<TapGuard>{null}</TapGuard>);
  await act(async () => vi.advanceTimersByTime(200));
  open('createAccount', { type: 'create' });
  expect(modals(), 'the second of two quick taps is ignored').toBe(1);
  // At 300 ms the guard accepts taps, which ends the waiting time of `open`. Otherwise this tap
  // would be ignored, because the one 100 ms earlier restarted that time.
  await act(async () => vi.advanceTimersByTime(100));
  open('createAccount', { type: 'create' });
  expect(modals()).toBe(2);
});
