import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { broadcast } from './broadcast.ts';
import type { Chain } from './chain.ts';
import { HttpError, NoAnswer } from './http.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const lost = new NoAnswer('No connection');
const refused = new HttpError('Refused', 400, '');

test.each<[string, Error, (boolean | Error)[], string]>([
  ['arrived although its answer was lost', lost, [false, true], 'id'],
  ['arrived while the phone had no network for half a minute', lost, [lost, lost, lost, lost, lost, true], 'id'],
  ['never arrived', lost, [false, lost, false, false], 'No connection'],
  ['was there already', refused, [true], 'id'],
  ['was refused', refused, [false], 'Refused'],
])('a transaction that %s', async (_name, failure, answers, outcome) => {
  const knows = vi.fn<Chain['knows']>();
  for (const answer of answers) {
    if (answer instanceof Error) knows.mockRejectedValueOnce(answer);
    else knows.mockResolvedValueOnce(answer);
  }
  const chain: Partial<Chain> = { transactionId: () => 'id', submit: vi.fn().mockRejectedValue(failure), knows };
  const sent = broadcast(chain as Chain, { rawTX: '', signature: '' }).catch(({ message }) => message);
  await vi.runAllTimersAsync();
  expect(await sent).toBe(outcome);
  expect(knows).toHaveBeenCalledTimes(answers.length);
  expect(chain.submit).toHaveBeenCalledOnce();
});
