// @vitest-environment happy-dom
import '@ui/testing';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createFrameView } from './frameView';

const createFrame = () => ({ contentWindow: { postMessage() {} } }) as unknown as HTMLIFrameElement;

test('a page opened by the user is shown, although the previous page sends too many messages until it is removed', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  let frame = createFrame();
  const emit = vi.fn();
  const view = createFrameView({
    frame: () => frame,
    show() {},
    setPhase() {},
    emit,
    introduce: () => ({ address: 'T1', devMode: false, tronNode: 'https://node.io' }),
  });
  onTestFinished(view.listen());
  const send = (type: string, origin: string) => {
    const data = JSON.stringify({ load: '1', type, url: `${origin}/`, isStep: false });
    window.dispatchEvent(Object.assign(new Event('message'), { source: frame.contentWindow, data, origin }));
  };
  const flood = (count: number) => {
    for (let sent = 0; sent < count; sent++) send('moved', 'https://shop.io');
  };

  view.open('https://shop.io', 1);
  frame = createFrame();
  send('hello', 'https://shop.io');
  flood(400);
  view.open('https://bank.io', 2);
  emit.mockClear();
  flood(600);
  expect(emit).not.toHaveBeenCalled();
  frame = createFrame();
  send('hello', 'https://bank.io');
  expect(emit).toHaveBeenCalledWith('onLoadStart', expect.objectContaining({ url: 'https://bank.io/' }));

  // The page is stopped, and the user opens another one within the same second.
  send('hello', 'https://shop.io');
  flood(600);
  expect(emit).toHaveBeenCalledWith('onError', { message: 'The page asked too much.' });
  view.open('https://bank.io', 3);
  frame = createFrame();
  emit.mockClear();
  send('hello', 'https://bank.io');
  expect(emit).toHaveBeenCalledWith('onLoadStart', expect.objectContaining({ url: 'https://bank.io/' }));
});
