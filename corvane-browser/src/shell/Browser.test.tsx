// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { act, useImperativeHandle } from 'react';
import { expect, test, vi } from 'vitest';
import type { BrowserSceneProps } from '../scene/BrowserScene';
import type { SignCardProps } from '../types';
import type { BrowserProps } from './Browser';

/**
 * Created with `vi.hoisted`, because Vitest moves the `vi.mock` calls above the imports and their
 * factories need this object. The mocked components store their latest props here, so a test can
 * call the browser's callbacks and read what it passes down.
 */
const shown = vi.hoisted(() => ({ scene: {} as BrowserSceneProps, card: {} as SignCardProps, submit: vi.fn() }));
vi.mock('../scene/BrowserScene', () => ({
  BrowserScene({ ref, ...props }: BrowserSceneProps) {
    shown.scene = props;
    // Offers `submit` alone; a test that makes the browser go back or forward needs more methods
    // here.
    useImperativeHandle(ref, () => ({ submit: shown.submit }) as never, []);
    return null;
  },
}));
vi.mock('../sign/SignCard', () => ({
  SignCard(props: SignCardProps) {
    shown.card = props;
    return null;
  },
}));
vi.mock('../lists/BrowserListModal', () => ({ BrowserListModal: () => null }));
vi.mock('./BrowserFooter', () => ({ BrowserFooter: () => null }));
const { Browser } = await import('./Browser');

const PROPS: BrowserProps = {
  address: 'T1',
  highRiskUrls: ['wheel.io'],
  appVersion: '1',
  onEventDispatch: () => {},
  onChooseAccount: async () => {},
};

// `onSubmit` has already changed the page's URL to bank.io when wheel.io sends its request, so the
// warning must depend on the request's URL.
test('the sign card warns of a dangerous site that requests a signature, even while another page is already loading', async () => {
  const { render } = renderer();
  await render(<Browser {...PROPS} url="https://wheel.io" />);
  act(() => shown.scene.onSubmit('https://bank.io'));
  act(() => shown.scene.onSign({ url: 'https://wheel.io/spin', type: 'signup', data: '00' }, null, null));
  expect(shown.card.hasRisk).toBe(true);
});

// The second render changes the address but keeps the `opening` object. The spread then makes an
// equal copy with a new identity, which alone triggers the single `submit`.
test('a page is loaded again if the caller opens the same URL again, but not if the browser only renders again', async () => {
  const { render } = renderer();
  const dapp = { url: 'https://bank.io' };
  await render(<Browser {...PROPS} url={dapp.url} opening={dapp} />);
  await render(<Browser {...PROPS} url={dapp.url} opening={dapp} address="T2" />);
  expect(shown.submit).not.toHaveBeenCalled();
  await render(<Browser {...PROPS} url={dapp.url} opening={{ ...dapp }} />);
  expect(shown.submit).toHaveBeenCalledExactlyOnceWith(dapp.url);
});
