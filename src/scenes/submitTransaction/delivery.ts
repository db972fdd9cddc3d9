/** Checks whether tokens that the user bought from the exchange have arrived. */
import { logError } from '@/config/logging';
import { ApiClient } from '@/services/api/ApiClient';
import { sleep } from '@/utils/time';
import { statusStore } from '@/wallet/status/statusStore';

const SELLER = 'Corvane Exchange';
const MAX_ATTEMPTS = 5;
const ATTEMPT_INTERVAL = 3_500;

interface Purchase {
  address: string;
  assetId: string;
  /** Start of the purchase, in milliseconds since 1970. An earlier transfer belongs to another purchase. */
  since: number;
}

/**
 * Resolves with true when the tokens have arrived. Resolves with false after several attempts, although the tokens may
 * still arrive later.
 */
export async function waitForDelivery({ address, assetId, since }: Purchase): Promise<boolean> {
  const bot = statusStore.systemAddress.getAddressByName(SELLER);
  // Without the seller's address, a transfer from anybody would count as the delivery.
  if (!bot) return false;
  for (let attempt = 0; attempt < MAX_ATTEMPTS; attempt++) {
    try {
      const transfer = await ApiClient.getTransactionFromExchange({ address, assetId, bot });
      if (transfer && Number(transfer.time) > since) return true;
    } catch (error) {
      logError('cv_exchange_error', error, { owner_address: address });
    }
    await sleep(ATTEMPT_INTERVAL);
  }
  return false;
}
