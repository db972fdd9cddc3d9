/** The fee tiers of swaps: the more ZEL an address holds, the less it pays. */
import { utils } from 'tronweb';
import { ZEL_TOKEN_ADDRESS } from '../src/config/tokens.ts';
import type { Chains } from './chains/index.ts';
import { refusing } from './chains/refusal.ts';
import type { BackEnd } from './types.ts';

const ONE_ZEL = 1_000_000;

/**
 * The fee tiers. `zelMin` and `btcMin` are the amounts from which a tier applies, `fee` is in hundredths of a percent.
 * The last two tiers are for holders of the CVLT token.
 */
const TIERS = [
  { zelMin: 0, btcMin: 0, fee: 55 },
  { zelMin: 100_000, btcMin: 5, fee: 50 },
  { zelMin: 250_000, btcMin: 10, fee: 45 },
  { zelMin: 500_000, btcMin: 20, fee: 40 },
  { zelMin: 1_000_000, btcMin: 50, fee: 36 },
  { zelMin: 2_000_000, btcMin: 100, fee: 32 },
  { zelMin: 4_000_000, btcMin: 500, fee: 30 },
  { zelMin: 6_000_000, btcMin: 1000, fee: 28 },
  { zelMin: 8_000_000, btcMin: 10_000, fee: 26 },
  { zelMin: 9_000_000, btcMin: 20_000, fee: 24 },
  { zelMin: 0, btcMin: 0, fee: 22, cvltHolder: true },
  { zelMin: 10_000_000, btcMin: 0, fee: 20, cvltHolder: true },
].map(({ zelMin, btcMin, fee, cvltHolder = false }, index, tiers) => ({
  tier: `VIP ${index}`,
  zelMin,
  btcMin,
  cvltHolder,
  zelMax: tiers[index + 1]?.zelMin || null,
  btcMax: tiers[index + 1]?.btcMin || null,
  fee: fee / 10_000,
  feeWithDiscount: (fee * 75) / 1_000_000,
}));

export const createVip = (chains: Chains): BackEnd => ({
  prefix: '/vip',
  routes: {
    /** Returns the tier of the address in the query, or all tiers if there is none. */
    'GET /': refusing(({ query }) => {
      const address = query.get('address');
      if (!address) return TIERS;
      // ZEL is a token on TRON, so addresses of other chains hold none.
      const held = utils.address.isAddress(address) ? chains.balance('TRX', address, ZEL_TOKEN_ADDRESS) : 0n;
      const balance = Number(held) / ONE_ZEL;
      return { ...TIERS.findLast(({ zelMin, cvltHolder }) => !cvltHolder && zelMin <= balance), balance };
    }),
  },
});
