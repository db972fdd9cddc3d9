import { expect, test } from 'vitest';
import { simulate } from './index.ts';

const SEEDS = Array.from({ length: 10 }, (_, place) => String(place + 1));

test('whoever acts on what the wallet tells pays once, whatever happens', { timeout: 300_000 }, async () => {
  const findings: string[] = [];
  await simulate(SEEDS.values(), (_, found) => findings.push(...found));
  expect(findings.join('\n\n')).toBe('');
});
