// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { createRef } from 'react';
import { View } from 'react-native';
import { expect, test, vi } from 'vitest';
import { currentToast, showToast } from '@/platform/toast';
import { CardActions } from './widgets';

vi.mock('modern-screenshot', () => ({ domToBlob: async () => new Blob(['picture']) }));
vi.mock('./QRCodeView', () => ({}));

const { render, press } = renderer();

test.each([
  ['the user closes the share sheet', '', 'AbortError'],
  ['a share sheet is already open', '', 'InvalidStateError'],
  ['the browser refuses to share', 'Could not share. Please try again.', 'NotAllowedError'],
])('if %s, the error message is "%s"', async (_, message, name) => {
  const share = vi.fn(() => Promise.reject(new DOMException('', name)));
  Object.assign(navigator, { canShare: () => true, share });
  const card = createRef<View>();
  await render(
    <View ref={card}>
      <CardActions address="0x1" card={card} />
    </View>,
  );
  showToast('');
  await press('receive-share-button');
  await vi.waitUntil(() => share.mock.settledResults.length > 0);
  await new Promise((resolve) => setTimeout(resolve));
  expect(currentToast()?.message).toBe(message);
});

test('after a failed copy, the user sees an error message instead of pasting an older address', async () => {
  vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new Error('refused'));
  await press('receive-copy-button');
  await vi.waitUntil(() => currentToast()?.message === 'Could not copy. Please try again.');
});
