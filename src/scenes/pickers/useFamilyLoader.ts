import type { CoinId } from '@wallet-sdk/coins';
import { loadToSelectAccount, syncAllAccounstBalance } from '@/store/slices/selectAccounts';
import { useAppDispatch } from '@/store/store';

const SYNC_DELAY = 300;

/**
 * Returns a function that lists a chain's accounts: at once with the stored balances, then with fresh ones from the
 * chain.
 */
export function useFamilyLoader() {
  const dispatch = useAppDispatch();
  return (family: CoinId, assetId: string, pull?: boolean) => {
    dispatch(loadToSelectAccount(family, assetId));
    setTimeout(() => void dispatch(syncAllAccounstBalance(family, assetId, pull)), SYNC_DELAY);
  };
}
