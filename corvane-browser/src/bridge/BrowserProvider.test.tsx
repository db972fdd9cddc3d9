// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { act, createRef } from 'react';
import { Text } from 'react-native';
import { expect, test, vi } from 'vitest';
import type { CorvaneBrowserProps } from '@/platform/pageView/types';
import type { BrowserProviderHandle, BrowserProviderProps } from '../types';
import { BrowserProvider } from './BrowserProvider';

/**
 * Vitest moves `vi.mock` above the imports, so the object that its factory uses is created by
 * `vi.hoisted`. It holds the props of the latest render, and the tests play the web view by
 * calling the handlers in it.
 */
const view = vi.hoisted(() => ({ props: {} as CorvaneBrowserProps }));
vi.mock('@/platform/pageView/CorvaneBrowser', () => ({
  CorvaneBrowser(props: CorvaneBrowserProps) {
    view.props = props;
    return 'page';
  },
}));

const props: BrowserProviderProps = {
  url: 'https://shop.io',
  address: 'T1',
  terms: { browser: { invalidUrl: 'Not a URL' } },
  renderError: ({ message }) => <Text>{`error: ${message}`}</Text>,
  renderRisk: () => <Text>risk</Text>,
  onSign() {},
  onRequestAction() {},
  async onChooseAccount() {},
  onRedirectToWallet() {},
};

test("a blocked page is covered by a warning, and a page that can't be loaded only by an error message", async () => {
  const { page, render } = renderer();
  // Renders into the same tree each time, so errors and past visits carry over and the order of
  // the steps matters. In the text, a warning comes before "page" and an error after it.
  const show = async (changes: Partial<BrowserProviderProps>) => {
    await render(<BrowserProvider {...props} {...changes} />);
    return page.textContent;
  };
  expect(await show({ url: '' })).toBe('');
  expect(await show({})).toBe('page');
  expect(await show({ hasBlocked: true })).toBe('riskpage');
  expect(await show({ url: 'shop', hasRisk: true })).toBe('pageerror: Not a URL');
  // The web view tries to load "shop" although it isn't a URL, and reports an error.
  await act(() => view.props.onError?.({ nativeEvent: { message: 'Nothing answers' } }));
  // The web view's own message stays hidden: until another page has loaded, a text that isn't a
  // URL gets the `invalidUrl` text.
  expect(await show({ url: 'shop' })).toBe('pageerror: Not a URL');
  // The user goes back to the previous page.
  const place = { url: 'https://shop.io/', canGoBack: false, canGoForward: false };
  await act(() => view.props.onLoadStart?.({ nativeEvent: place }));
  // The load of a different URL marked this visit to "shop" as past and cleared the error, so the
  // prop is no longer judged.
  expect(await show({ url: 'shop' })).toBe('page');
  // A new visit number doesn't match the past visit that was stored, so the same text is judged
  // again.
  expect(await show({ url: 'shop', visit: 2 })).toBe('pageerror: Not a URL');

  await show({});
  await act(() => view.props.onError?.({ nativeEvent: { message: 'no way' } }));
  expect(await show({ hasRisk: true })).toBe('pageerror: no way');
  expect(await show({ url: 'https://other.io' })).toBe('page');
});

test('`postMessage` rejects unknown message types, and does nothing while no page is shown', async () => {
  const { render } = renderer();
  const ref = createRef<BrowserProviderHandle>();
  // Without a URL the provider renders nothing, but its handle is still set because the hooks run
  // before that return.
  await render(<BrowserProvider ref={ref} {...props} url="" />);
  expect(() => ref.current?.postMessage({}, 'xml')).toThrow('Type not found!');
  ref.current?.postMessage({});
  ref.current?.goBack();
});

test("pages don't see an account of a chain that the browser can't sign for", async () => {
  const { render } = renderer();
  const onRequestAction = vi.fn();
  const payload = JSON.stringify({ id: '1', method: 'personal_sign', params: ['0x00'] });
  const ask = () => act(async () => view.props.onRequestAction?.({ nativeEvent: { payload } }));
  // Family 26 is neither `COIN.TRX` nor `COIN.ETH`, so the address becomes empty. Family 3 below
  // is one of them.
  await render(<BrowserProvider {...props} address="0x1" family={26} onRequestAction={onRequestAction} />);
  expect(view.props.address).toBe('');
  await ask();
  expect(onRequestAction).not.toHaveBeenCalled();
  await render(<BrowserProvider {...props} address="0x1" family={3} onRequestAction={onRequestAction} />);
  expect(view.props.address).toBe('0x1');
  await ask();
  // The mock is shared by both renders, so a single call also proves that the first request never
  // arrived.
  expect(onRequestAction).toHaveBeenCalledOnce();
});
