/*
 * Passes ten fixed seeds to the simulation and expects it to report no findings.
 */
import { expect, test } from 'vitest';
import { simulate } from './index.ts';

const SEEDS = Array.from({ length: 10 }, (_, place) => String(place + 1));

test("users who do what the wallet's messages say pay only once, whatever happens to the network and the phone", {
  timeout: 300_000,
}, async () => {
  const findings: string[] = [];
  await simulate(SEEDS.values(), (_, found) => findings.push(...found));
  // Joins the findings into one text, so that a failure shows what was found.
  expect(findings.join('\n\n')).toBe('');
});
