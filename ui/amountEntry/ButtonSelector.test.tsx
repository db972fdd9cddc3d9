// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { renderer } from '../testing';
import { ButtonSelector } from './ButtonSelector';

test('a new currency is selected and reported once, and the buttons keep the keyboard focus', async () => {
  const { page, press, render } = renderer();
  const onChange = vi.fn();
  const show = (currency: string) =>
    render(
      <ButtonSelector
        itemsList={['BTC', currency]}
        selectedItem={currency}
        currency={currency}
        // Passes a new function each time, as a parent does when it re-renders.
        onChange={(value) => onChange(value)}
      />,
    );
  // Finds the first radio, which is BTC because it leads `itemsList`.
  const tokenButton = () => page.querySelector('[role="radio"]');
  await show('USD');
  const before = tokenButton();
  await press('button-selector-BTC');
  expect(before?.getAttribute('aria-checked')).toBe('true');

  await show('EUR');
  await show('EUR');
  // EUR replaces the user's choice of BTC because `currency` and `selectedItem` changed. The
  // second render with EUR changes neither, so it reports nothing.
  expect(onChange.mock.calls).toEqual([['USD'], ['BTC'], ['EUR']]);
  // The same DOM node must survive, since replacing it would drop the focus.
  expect(tokenButton()).toBe(before);
  expect(before?.getAttribute('aria-checked')).toBe('false');
});
