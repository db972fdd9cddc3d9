/** The referral back end: the wallet's own code, and who invited it. */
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

/** The wallet's own code, made at the first call, and what it has earned. */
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

/** `resultCode` is 200 when the code is now linked to the address. A step of the way to a new wallet waits for it. */
export const LinkCodeWithAddress = (address: string, code: string) =>
  post<{ code: string; resultCode: number }>('/refer', { refer: { address, code } }, START_TIME_LIMIT);

/** What speaks of the code, not of the request or who sent it. */
const CODE_REFUSALS = [400, 404, 409, 410, 422];

/** Whether the code counts for the address from now on. Fails when the back end didn't say. */
export async function linkInvitation(address: string, code: string): Promise<boolean> {
  const { resultCode } = await LinkCodeWithAddress(address, code).catch((error) => {
    if (error instanceof HttpError) return { resultCode: error.status };
    throw error;
  });
  if (resultCode === 200) return true;
  if (CODE_REFUSALS.includes(resultCode)) return false;
  throw new Error('The referral back end is out of order');
}

/** The code that invited the address; empty when there is none, or when nobody can tell. */
export async function isReferred(address: string): Promise<string> {
  try {
    return (await post<{ code?: string }>('/get-refer', { address: address.toUpperCase() })).code || '';
  } catch (error) {
    logError('pe_is_referred_error', error);
    return '';
  }
}

/** The code of the referral link that started the app. */
export async function getRef(): Promise<string | null> {
  const link = await getInitialLink();
  if (!link) return null;
  const { host, hostname, pathname, searchParams } = new URL(link);
  if (host !== WEB_DOMAIN && hostname !== WEB_DOMAIN) return null;
  return (pathname.includes('/referral') && searchParams.get('code')) || null;
}
