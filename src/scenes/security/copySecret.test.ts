import { afterEach, expect, test, vi } from 'vitest';
import { writeClipboard } from '@/platform/clipboard';
import { copySecret } from './copySecret';

vi.mock('@/platform/clipboard', () => ({ writeClipboard: vi.fn(async () => {}) }));

afterEach(() => vi.useRealTimers());

test('a copied secret leaves the clipboard after half a minute', async () => {
  vi.useFakeTimers();
  await copySecret('twelve words', 'Copied');
  await vi.advanceTimersByTimeAsync(29_999);
  expect(vi.mocked(writeClipboard).mock.calls).toEqual([['twelve words']]);
  await vi.advanceTimersByTimeAsync(1);
  expect(vi.mocked(writeClipboard).mock.calls).toEqual([['twelve words'], ['']]);
});
