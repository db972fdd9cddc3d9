/**
 * Requests to the referral back end. The back end stores for each wallet its referral code, and the code that the user
 * was invited with.
 */
import { HttpError, requestJson } from '@wallet-sdk/http';
import { WEB_DOMAIN } from '@/config/links';
import { logError } from '@/config/logging';
import { setting } from '@/config/settings';
import { getInitialLink } from '@/platform/links';
import { START_TIME_LIMIT } from '@/utils/time';

interface Commission {
  service?: string;
  total: string | number;
  amount: string | number;
}

export interface ReferralData {
  code: string;
  reflink: string;
  address: string;
  commissions?: Commission[];
  commission: Commission;
  totalReferrals: string | number;
}

const post = <Answer>(path: string, body: object, timeLimit?: number) =>
  requestJson<Answer>(`${setting('TEMBLO_REFS_API')}/v1${path}`, { body, timeLimit });

/**
 * Returns the wallet's referral code and the earnings from it. The back end creates the code at the first request for
 * an address.
 */
export async function getReferralCode(address: string): Promise<ReferralData> {
  try {
    const data = await post<ReferralData>('/generate-code', { address });
    return {
      ...data,
      commission: data.commissions?.find(({ service }) => service === 'SWAP') ?? { total: 0, amount: 0 },
      totalReferrals: data.totalReferrals || '0',
    };
  } catch (error) {
    logError('pe_load_referral_code_error', error);
    throw new Error(`Error when getting referral code for address: ${address}`);
  }
}

/**
 * Registers an address under the referral code that the user was invited with. `resultCode` is 200 on success. The
 * timeout is short, because the user waits for this request while a wallet is created.
 */
export const LinkCodeWithAddress = (address: string, code: string) =>
  post<{ code: string; resultCode: number }>('/refer', { refer: { address, code } }, START_TIME_LIMIT);

/**
 * HTTP status codes with which the back end rejects a referral code. Any other error status means that the request
 * failed.
 */
const CODE_REFUSALS = [400, 404, 409, 410, 422];

/**
 * Registers an address under the referral code that the user was invited with. Resolves with false if the back end
 * rejects the code. Throws on any other error, because the address may or may not be registered then.
 */
export async function linkInvitation(address: string, code: string): Promise<boolean> {
  const { resultCode } = await LinkCodeWithAddress(address, code).catch((error) => {
    if (error instanceof HttpError) return { resultCode: error.status };
    throw error;
  });
  if (resultCode === 200) return true;
  if (CODE_REFUSALS.includes(resultCode)) return false;
  throw new Error('The referral back end is out of order');
}

/**
 * Returns the referral code that the address is registered under. Returns an empty text if there is none, or if the
 * request fails.
 */
export async function isReferred(address: string): Promise<string> {
  try {
    return (await post<{ code?: string }>('/get-refer', { address: address.toUpperCase() })).code || '';
  } catch (error) {
    logError('pe_is_referred_error', error);
    return '';
  }
}

/** Returns the referral code if a referral link started the app, otherwise null. */
export async function getRef(): Promise<string | null> {
  const link = await getInitialLink();
  if (!link) return null;
  const { host, hostname, pathname, searchParams } = new URL(link);
  if (host !== WEB_DOMAIN && hostname !== WEB_DOMAIN) return null;
  return (pathname.includes('/referral') && searchParams.get('code')) || null;
}
