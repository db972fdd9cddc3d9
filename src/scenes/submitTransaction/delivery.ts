/** Whether tokens that were paid for arrive. */
import { logError } from '@/config/logging';
import { ApiClient } from '@/services/api/ApiClient';
import { sleep } from '@/utils/time';
import { statusStore } from '@/wallet/status/statusStore';

const SELLER = 'Corvane Exchange';
const TRIES = 5;
const PAUSE = 3_500;

interface Purchase {
  address: string;
  assetId: string;
  /** Milliseconds: an earlier delivery is another purchase's. */
  since: number;
}

/** Gives up after a while: they may still come later. */
export async function waitForDelivery({ address, assetId, since }: Purchase): Promise<boolean> {
  const bot = statusStore.systemAddress.getAddressByName(SELLER);
  // Without the seller's address anybody's transfer would count.
  if (!bot) return false;
  for (let attempt = 0; attempt < TRIES; attempt++) {
    try {
      const transfer = await ApiClient.getTransactionFromExchange({ address, assetId, bot });
      if (transfer && Number(transfer.time) > since) return true;
    } catch (error) {
      logError('cv_exchange_error', error, { owner_address: address });
    }
    await sleep(PAUSE);
  }
  return false;
}
