// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import type { BrowserSceneProps } from '../scene/BrowserScene';
import type { SignCardProps } from '../types';

const shown = vi.hoisted(() => ({ scene: {} as BrowserSceneProps, card: {} as SignCardProps }));
vi.mock('../scene/BrowserScene', () => ({
  BrowserScene(props: BrowserSceneProps) {
    shown.scene = props;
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

test('the sign card warns of a dangerous site that requests a signature, even while another page is already loading', async () => {
  const { render } = renderer();
  await render(
    <Browser
      url="https://wheel.io"
      address="T1"
      highRiskUrls={['wheel.io']}
      appVersion="1"
      onEventDispatch={() => {}}
      onChooseAccount={async () => {}}
    />,
  );
  act(() => shown.scene.onSubmit('https://bank.io'));
  act(() => shown.scene.onSign({ url: 'https://wheel.io/spin', type: 'signup', data: '00' }, null, null));
  expect(shown.card.hasRisk).toBe(true);
});
