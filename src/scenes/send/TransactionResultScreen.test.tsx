// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { act } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { dismissOverlay, showOverlay } from '@/platform/navigation/navigation';
import TransactionResultScreen from './TransactionResultScreen';

test('the result screen starts its timeout only when the PIN screen no longer covers it', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const goBack = vi.fn(async () => {});
  const onClose = vi.fn();
  const wait = (time: number) => act(() => vi.advanceTimersByTimeAsync(time));
  await showOverlay({ id: 'lock', name: 'pin', props: {} });
  const { page, render } = renderer();
  await render(
    <TransactionResultScreen goBack={goBack} onClose={onClose} componentId="result" total={1} totalFailed={1} />,
  );
  // Sixty seconds exceeds both display times, 4,000 and 10,000 ms, so a countdown that ran under
  // the PIN screen would have closed the result by now.
  await wait(60_000);
  expect(goBack).not.toHaveBeenCalled();

  await act(() => dismissOverlay('lock'));
  // The two waits bracket the 4,000 ms limit: 3,900 ms is too early, and 3,900 + 200 = 4,100 ms is
  // past it.
  await wait(3_900);
  expect(page.textContent).toContain('OPS! FAILED');
  expect(goBack).not.toHaveBeenCalled();
  await wait(200);
  expect(goBack).toHaveBeenCalledOnce();
  // One failed transaction makes `isAllDismissed` false, so the screen closes through `goBack`.
  expect(onClose).toHaveBeenCalledExactlyOnceWith(false);
});
