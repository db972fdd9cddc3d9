import type { CoinId } from '@wallet-sdk/coins';
import { loadToSelectAccount, syncAllAccounstBalance } from '@/store/slices/selectAccounts';
import { useAppDispatch } from '@/store/store';

const SYNC_DELAY = 300;

/** Stored balances show at once; then the chains are asked. */
export function useFamilyLoader() {
  const dispatch = useAppDispatch();
  return (family: CoinId, assetId: string, pull?: boolean) => {
    dispatch(loadToSelectAccount(family, assetId));
    setTimeout(() => dispatch(syncAllAccounstBalance(family, assetId, pull)), SYNC_DELAY);
  };
}
