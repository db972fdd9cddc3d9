/** The referral back end: everybody has a code to invite others with, and can be invited once. */
import { createHash } from 'node:crypto';
import { WEB_DOMAIN } from '../src/config/links.ts';
import type { BackEnd } from './types.ts';

/**
 * Returns an address's referral code: six letters, the format of the real service. Ignores upper and lower case,
 * because the wallet sends the address in capitals to some routes.
 */
const codeOf = (address: string) =>
  [...createHash('sha256').update(address.toUpperCase()).digest().subarray(0, 6)]
    .map((byte) => String.fromCharCode(65 + (byte % 26)))
    .join('');

export function createReferral(): BackEnd {
  const invited = new Map<string, string>();
  return {
    prefix: '/referral',
    routes: {
      'POST /v1/generate-code': ({ body }) => {
        const { address } = body as { address: string };
        const code = codeOf(address);
        const count = [...invited.values()].filter((one) => one === code).length;
        return {
          code,
          reflink: `https://${WEB_DOMAIN}/referral?code=${code}`,
          address,
          // The sandbox assumes that every invited user has swapped once.
          commissions: [{ service: 'SWAP', total: count, amount: 2.5 * count }],
          totalReferrals: String(count),
        };
      },
      'POST /v1/refer': ({ body }) => {
        const { address, code } = (body as { refer: { address: string; code: string } }).refer;
        const key = address.toUpperCase();
        const earlier = invited.get(key);
        if (earlier) return { code: earlier, resultCode: earlier === code ? 200 : 409 };
        if (!/^[A-Z]{6}$/.test(code) || code === codeOf(address)) return { resultCode: 404 };
        invited.set(key, code);
        return { code, resultCode: 200 };
      },
      'POST /v1/get-refer': ({ body }) => ({ code: invited.get((body as { address: string }).address) }),
    },
  };
}
