/** What swaps cost an address: the more ZEL it holds, the less. */
import { setting } from '@/config/settings';
import { requestData } from '@/utils/http';
import { logged } from '../logged';

export interface VipTier {
  /** Such as "VIP 3". */
  tier: string;
  /** The ZEL held, from `zelMin` to below `zelMax`; null for no end. */
  zelMin: number;
  zelMax: number | null;
  btcMin: number;
  btcMax: number | null;
  /** For those who hold CVLT. */
  cvltHolder: boolean;
  /** Fractions of the amount paid; the lower one when they are paid in ZEL. */
  fee: number;
  feeWithDiscount: number;
  /** ZEL that the address holds; not in the list of all tiers. */
  balance?: number;
}

const DEFAULTS = {
  ...{ tier: 'VIP 8', zelMin: 0, zelMax: 1_000_000, btcMin: 0, btcMax: 1, cvltHolder: false },
  ...{ fee: 0.0055, feeWithDiscount: 0.004125, balance: 0 },
};

const feeOr = (fee: unknown, standard: number) =>
  fee !== null && fee !== undefined && fee !== '' && Number(fee) >= 0 ? Number(fee) : standard;

/** `pair` is the two tickers, joined by a hyphen. */
export const getVipTier = (address: string, pair = ''): Promise<VipTier> =>
  logged('cv_getVipTier', async () => {
    const query = new URLSearchParams({ address, ...(pair && { keypair: pair }) });
    const answer = await requestData<Partial<VipTier>>(`${setting('VIP_TIER_API')}/?${query}`);
    const filled = Object.fromEntries(Object.entries(answer).filter(([, value]) => value));
    return {
      ...DEFAULTS,
      ...filled,
      // The highest tier has no end.
      zelMax: answer.zelMax === null ? null : answer.zelMax || DEFAULTS.zelMax,
      fee: feeOr(answer.fee, DEFAULTS.fee),
      feeWithDiscount: feeOr(answer.feeWithDiscount, DEFAULTS.feeWithDiscount),
    };
  });

export const getVipTierListData = (): Promise<VipTier[]> =>
  logged('cv_get_vip_tier_list_data', async () => {
    const tiers = await requestData<VipTier[]>(setting('VIP_TIER_API'));
    if (!Array.isArray(tiers)) throw new Error('The tiers are no list');
    return tiers;
  });
