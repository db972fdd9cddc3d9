/** Requests the deposit addresses and the fee estimates of the swap back end. `statusStore` stores the responses. */
import { setting } from '@/config/settings';
import { runGraphql } from '@/utils/graphql';

export const getDepositAddresses = () =>
  runGraphql<{ status?: { addresses?: { network: string; address: string }[] } }>(
    setting('SWAP_GRAPHQL'),
    'query getDepositAddresses { status { addresses { network address } } }',
  );

export const getEstimatedNetworkFee = (coin: string) =>
  runGraphql<{ estimatedFee?: { low: number; standard: number; high: number } }>(
    setting('SWAP_GRAPHQL'),
    'query estimatedFee($coin: String!) { estimatedFee(coin: $coin) { low standard high } }',
    { coin },
  );
