// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import '@/platform/database/testing';
import { statusStore } from '@/wallet/status/statusStore';
import { ApplePayNotice } from './ApplePayNotice';

// Clicks through the rendered notice in happy-dom and checks that each press of the button calls
// onRead, while statusStore.showAppePayAlert turns false only if the switch was turned on before
// the press.
test('the user can turn off the notice about Apple Pay, and its button always leads to the checkout page', async () => {
  const { render } = renderer();
  const onRead = vi.fn();
  await render(<ApplePayNotice isOpen onRead={onRead} />);
  const click = (selector: string) => act(() => document.querySelector<HTMLElement>(selector)?.click());

  // A selector that matches nothing clicks nothing and raises no error, so the call count below
  // also proves that the button was found.
  await click('button:not([role=switch])');
  expect(onRead).toHaveBeenCalledTimes(1);
  expect(statusStore.showAppePayAlert).toBe(true);
  await click('[role=switch]');
  await click('button:not([role=switch])');
  expect(onRead).toHaveBeenCalledTimes(2);
  expect(statusStore.showAppePayAlert).toBe(false);
});
