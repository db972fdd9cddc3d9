// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { expect, test } from 'vitest';

let amount = 1;
const readAmount = () => amount;
const Amount = () => <p>{readAmount()}</p>;

test('unit tests render components as React Compiler compiles them: the result of a call is kept until its arguments change', async () => {
  const { page, render } = renderer();
  await render(<Amount />);
  amount = 2;
  await render(<Amount />);
  // Uncompiled, the second render would call `readAmount` again and show 2. The call has no
  // arguments, so its first result is kept.
  expect(page.textContent).toBe('1');
});
