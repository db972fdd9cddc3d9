/** The fee tiers of swaps. An address that holds more ZEL pays a lower fee. */
import { requestData } from '@wallet-sdk/http';
import { setting } from '@/config/settings';
import { logged } from '../logged';

export interface VipTier {
  /** The tier's name, such as "VIP 3". */
  tier: string;
  /**
   * The tier is for addresses that hold at least `zelMin` and less than `zelMax` ZEL. Null means that there is no upper
   * limit.
   */
  zelMin: number;
  zelMax: number | null;
  btcMin: number;
  btcMax: number | null;
  /** True if the tier is only for holders of CVLT. */
  cvltHolder: boolean;
  /** The fee as a fraction of the amount paid. `feeWithDiscount` is the lower fee for users who pay it in ZEL. */
  fee: number;
  feeWithDiscount: number;
  /** How many ZEL the address holds. Missing in the list of all tiers. */
  balance?: number;
}

const DEFAULTS = {
  tier: 'VIP 8',
  zelMin: 0,
  zelMax: 1_000_000,
  btcMin: 0,
  btcMax: 1,
  cvltHolder: false,
  fee: 0.0055,
  feeWithDiscount: 0.004125,
  balance: 0,
};

const feeOr = (fee: unknown, standard: number) =>
  fee !== null && fee !== undefined && fee !== '' && Number(fee) >= 0 ? Number(fee) : standard;

/** Fetches the tier of an address. `pair` consists of two tickers with a hyphen between them. */
export const getVipTier = (address: string, pair = ''): Promise<VipTier> =>
  logged('cv_getVipTier', async () => {
    const query = new URLSearchParams({ address, ...(pair && { keypair: pair }) });
    const answer = await requestData<Partial<VipTier>>(`${setting('VIP_TIER_API')}/?${query}`);
    const filled = Object.fromEntries(Object.entries(answer).filter(([, value]) => value));
    return {
      ...DEFAULTS,
      ...filled,
      // Null is a valid value here: the highest tier has no upper limit.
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

/** The tiers as they are built into the app, without asking the server. @public */
export const vipTierTable: readonly VipTier[] = [...BY_ZEL, ...FOR_HOLDERS].map(
  ([zelMin, zelMax, btcMin, btcMax, fee], index) => ({
    tier: `VIP ${index}`,
    zelMin,
    zelMax,
    btcMin,
    btcMax,
    cvltHolder: index >= BY_ZEL.length,
    fee,
    feeWithDiscount: Number((fee * DISCOUNTED).toFixed(6)),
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
