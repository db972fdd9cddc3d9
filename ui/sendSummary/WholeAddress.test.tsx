// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { renderer } from '../testing';
import { WholeAddress } from './WholeAddress';

// The number of groups on each line. For 34 signs there are 9 groups, the last with 2 signs, and
// ceil(9 / 3) = 3 groups per line. For 62 signs, ceil(16 / 3) = 6 is capped at 4.
test.for<[chain: string, signs: number, groups: number[]]>([
  ['TRON', 34, [3, 3, 3]],
  ['Ethereum', 42, [4, 4, 3]],
  ['Bitcoin with taproot', 62, [4, 4, 4, 4]],
])('an address of %s is split into lines of similar length', async ([, signs, groups]) => {
  const { page, render } = renderer();
  await render(<WholeAddress address={'x'.repeat(signs)} />);
  const lines = page.textContent?.split('\n') ?? [];
  expect(lines.map((line) => line.split(' ').length)).toEqual(groups);
});
