/*
 * Checks which links yield a referral code, and how the back end's replies become referral data.
 * The table sets `link.url` before each call of `getRef`, and the sandbox supplies the replies
 * that `getReferralCode` reads.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { expect, test, vi } from 'vitest';

/**
 * `vi.mock` is moved above the other statements, so the object that its factory uses has to be
 * hoisted too.
 */
const link = vi.hoisted(() => ({ url: null as string | null }));
vi.mock('@/platform/links', () => ({ getInitialLink: async () => link.url }));
const sandbox = await startWalletSandbox();
const { getRef, getReferralCode } = await import('./referrals');
const { WEB_DOMAIN } = await import('@/config/links');

// With port 8080, `host` differs from `WEB_DOMAIN` and `hostname` matches. An empty `code` counts
// as no code.
test.each([
  [`https://${WEB_DOMAIN}/referral?code=FRIEND`, 'FRIEND'],
  [`https://${WEB_DOMAIN}:8080/en/referral?x=1&code=FRIEND`, 'FRIEND'],
  [`https://${WEB_DOMAIN}/referral?code=`, null],
  [`https://${WEB_DOMAIN}/news?code=FRIEND`, null],
  ['https://elsewhere.example/referral?code=FRIEND', null],
  [null, null],
])('the app was started by %s, so the referral code is %s', async (url, code) => {
  link.url = url;
  expect(await getRef()).toBe(code);
});

test('only commissions from swaps count as earnings', async () => {
  const commissions = [
    { service: 'OTHER', amount: 9 },
    { service: 'SWAP', total: 2, amount: 5 },
  ];
  // "SWAP" comes second, so taking the first commission would fail here.
  sandbox.steer('/referral', new Reply(200, { code: 'ABCDEF', commissions, totalReferrals: '2' }));
  expect(await getReferralCode('T')).toMatchObject({ commission: { total: 2, amount: 5 }, totalReferrals: '2' });
  sandbox.steer('/referral', new Reply(200, { code: 'ABCDEF' }));
  expect(await getReferralCode('T')).toMatchObject({ commission: { total: 0, amount: 0 }, totalReferrals: '0' });
  sandbox.steer('/referral', new Reply(503));
  await expect(getReferralCode('T')).rejects.toThrow('Error when getting referral code for address: T');
});
