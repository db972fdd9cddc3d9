// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { createRef } from 'react';
import { View } from 'react-native';
import { expect, onTestFinished, test, vi } from 'vitest';
import { currentToast, showToast } from '@/platform/toast';
import { CardActions } from './widgets';

vi.mock('modern-screenshot', () => ({ domToBlob: async () => new Blob(['picture']) }));
// The buttons don't draw a QR code, so an empty module is enough to import the widgets.
vi.mock('./QRCodeView', () => ({}));

/** Shows the buttons, and returns a function that presses one. */
async function showActions() {
  const { render, press } = renderer();
  const card = createRef<View>();
  await render(
    <View ref={card}>
      <CardActions address="0x1" card={card} />
    </View>,
  );
  return press;
}

// The button shows its error for every rejection that reaches it, so the first two errors must be
// swallowed before that.
test.each([
  ['the user closes the share sheet', '', 'AbortError'],
  ['a share sheet is already open', '', 'InvalidStateError'],
  ['the browser refuses to share', 'Could not share. Please try again.', 'NotAllowedError'],
])('if %s, the error message is "%s"', async (_, message, name) => {
  const share = vi.fn(() => Promise.reject(new DOMException('', name)));
  Object.assign(navigator, { canShare: () => true, share });
  const press = await showActions();
  // Replaces a toast left by an earlier case, so that the message checked below comes from this
  // press.
  showToast('');
  await press('receive-share-button');
  await vi.waitFor(() => expect(share.mock.settledResults).toHaveLength(1));
  // The handlers of the rejected promise run after it settles. In two of the cases no toast
  // appears that the test could wait for, so it lets the pending handlers finish first.
  await new Promise((resolve) => setTimeout(resolve));
  expect(currentToast()?.message).toBe(message);
});

test('after a failed copy, the user sees an error message instead of pasting an older address', async () => {
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new Error('refused'));
  // Registered before the checks, so the clipboard is restored even if one of them fails.
  onTestFinished(() => writeText.mockRestore());
  const press = await showActions();
  showToast('');
  await press('receive-copy-button');
  await vi.waitFor(() => expect(currentToast()?.message).toBe('Could not copy. Please try again.'));
});
