/** What swaps cost an address: the more ZEL it holds, the less. */
import { requestData } from '@wallet-sdk/http';
import { setting } from '@/config/settings';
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

type TierRow = readonly [zelMin: number, zelMax: number | null, btcMin: number, btcMax: number | null, fee: number];

const BY_ZEL: readonly TierRow[] = [
  [0, 100_000, 0, 5, 0.0055],
  [100_000, 250_000, 5, 10, 0.005],
  [250_000, 500_000, 10, 20, 0.0045],
  [500_000, 1_000_000, 20, 50, 0.004],
  [1_000_000, 2_000_000, 50, 100, 0.0036],
  [2_000_000, 4_000_000, 100, 500, 0.0032],
  [4_000_000, 6_000_000, 500, 1_000, 0.003],
  [6_000_000, 8_000_000, 1_000, 10_000, 0.0028],
  [8_000_000, 9_000_000, 10_000, 20_000, 0.0026],
  [9_000_000, null, 20_000, null, 0.0024],
];
const FOR_HOLDERS: readonly TierRow[] = [
  [0, 10_000_000, 0, null, 0.0022],
  [10_000_000, null, 0, null, 0.002],
];

const DISCOUNTED = 0.75;

/** The tiers as the wallet knows them by itself. @public */
export const vipTierTable: readonly VipTier[] = [...BY_ZEL, ...FOR_HOLDERS].map(
  ([zelMin, zelMax, btcMin, btcMax, fee], index) => ({
    ...{ tier: `VIP ${index}`, zelMin, zelMax, btcMin, btcMax, cvltHolder: index >= BY_ZEL.length },
    ...{ fee, feeWithDiscount: Number((fee * DISCOUNTED).toFixed(6)) },
  }),
);

export const getVipTierByBalance = (holdsCvlt: boolean, balance?: number | null): VipTier | undefined => {
  const held = Math.max(0, balance ?? 0);
  return vipTierTable.find(
    ({ cvltHolder, zelMin, zelMax }) =>
      cvltHolder === holdsCvlt && zelMin <= held && (zelMax === null || held < zelMax),
  );
};

export const getDefaultVipTier = () => getVipTierByBalance(false, 0);
