// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { Modal } from './Modal';

test("a closing window doesn't take the focus from an input that was pressed or has appeared meanwhile", async () => {
  const { page, render } = renderer();
  const onDismiss = vi.fn();
  const show = (visible: boolean, animationType: 'slide' | 'none', below = <input aria-label="Below" />) =>
    render(
      <>
        {below}
        <Modal aria-label="Accounts" animationType={animationType} visible={visible} onDismiss={onDismiss}>
          <input aria-label="First account" />
        </Modal>
      </>,
    );
  const pressBelow = () => act(async () => page.querySelector('input')?.focus());
  const focused = () => document.activeElement?.getAttribute('aria-label');
  // The test environment runs no animations. With `none`, the window opens at once. With `slide`, it never finishes
  // closing, as if the animation were still running.
  await show(true, 'none');
  await show(true, 'slide');
  await pressBelow();
  expect(focused()).toBe('Accounts');

  await show(false, 'slide');
  await pressBelow();
  expect(focused()).toBe('Below');

  await show(true, 'none');
  await show(false, 'slide', <input key="new" aria-label="Name" ref={(field) => field?.focus()} />);
  expect(focused()).toBe('Name');
  expect(onDismiss).toHaveBeenCalledTimes(2);
});
