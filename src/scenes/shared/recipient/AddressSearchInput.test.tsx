// @vitest-environment happy-dom

import { renderer } from '@ui/testing';
import { COIN } from '@wallet-sdk/coins';
import { act, type ComponentProps } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AddressSearchInput } from './AddressSearchInput';

const ADDRESS = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';
const ANA = { address: ADDRESS, name: 'Ana Lima' };

// The delay in the field runs on `setTimeout`, so the clock must be faked before a test renders
// the component.
beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

async function inputWith(properties: Partial<ComponentProps<typeof AddressSearchInput>> = {}) {
  const { page, render } = renderer();
  const calls = { onSearch: vi.fn(), onClear: vi.fn(), onSetTooltipVisible: vi.fn() };
  // `changes` apply to one render only. The next call starts again from `properties`, so a
  // property that was set by an earlier `show` is gone unless it is passed again.
  const show = (changes = {}) =>
    render(<AddressSearchInput family={COIN.ETH} {...calls} {...properties} {...changes} />);
  await show();
  return {
    ...calls,
    page,
    show,
    pressButton: () => act(() => page.querySelector('button')?.click()),
    async type(text: string) {
      const field = page.querySelector('input') as HTMLInputElement;
      await act(() => {
        // React remembers the last value that was set through the element itself and ignores an
        // input event without a difference. The setter of the prototype bypasses that memory, so
        // `onChangeText` is called.
        Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field, text);
        field.dispatchEvent(new Event('input', { bubbles: true }));
      });
      // Lets the promise of the address check settle, so that the delay starts before `wait`
      // begins to count.
      await act(() => vi.advanceTimersByTimeAsync(0));
    },
    wait: (time: number) => act(() => vi.advanceTimersByTimeAsync(time)),
  };
}

test('a text is searched among the contacts when typing stops, but only if it contains "@"', async () => {
  const { onSearch, type, wait } = await inputWith();
  for (const text of ['@a', '@an']) {
    await type(text);
    await wait(799);
  }
  expect(onSearch).not.toHaveBeenCalled();
  await wait(1);
  expect(onSearch.mock.calls).toEqual([['@an']]);
  await type('an');
  await wait(5000);
  expect(onSearch).toHaveBeenCalledTimes(1);
});

test('an invalid address is reported when typing stops, and no longer once the text changes', async () => {
  const onMistype = vi.fn();
  const { type, wait } = await inputWith({ onMistype });
  await type(ADDRESS.slice(0, -1));
  await wait(799);
  expect(onMistype).toHaveBeenLastCalledWith(false);
  await wait(1);
  expect(onMistype).toHaveBeenLastCalledWith(true);
  await type(ADDRESS);
  await wait(5000);
  expect(onMistype).toHaveBeenLastCalledWith(false);
});

test('a valid address is reported at once, in its usual upper and lower case, and cancels an earlier search for a name', async () => {
  const { onSearch, type, wait } = await inputWith();
  await type('@an');
  await type(ADDRESS.toLowerCase());
  await wait(5000);
  expect(onSearch.mock.calls).toEqual([[ADDRESS]]);
});

test('the chosen recipient stays on the screen until the user presses the clear button', async () => {
  const { onClear, onSetTooltipVisible, page, pressButton, show } = await inputWith();
  await show({ value: ANA, disabled: true });
  await pressButton();
  // Without `disabled`, the next press clears the recipient. The null value alone leaves Ana on
  // the screen.
  await show({ value: null });
  expect(onSetTooltipVisible).toHaveBeenCalledTimes(1);
  expect(page.querySelector('[role=group]')?.textContent).toBe(
    'Ana Lima0x98 58Ef FD23 2B40\n33E4 7d90 003D 41EC\n34Ec aEda 94',
  );
  await pressButton();
  expect(onClear).toHaveBeenCalledTimes(1);
  expect(page.querySelector('input')).not.toBeNull();
  await show({ value: { address: 'somebody-else' } });
  expect(page.querySelector('[role=group]')?.textContent).toBe('some body\n-els e');
});
