import type { CoinId } from '@wallet-sdk/coins';
import { loadToSelectAccount, syncAllAccounstBalance } from '@/store/slices/selectAccounts';
import { useAppDispatch } from '@/store/store';

const SYNC_DELAY = 300;

/** Stored balances show at once; then the chains are asked. */
export function useFamilyLoader() {
  const dispatch = useAppDispatch();
  return (family: number, assetId: string, pull?: boolean) => {
    dispatch(loadToSelectAccount(family as CoinId, assetId));
    setTimeout(() => dispatch(syncAllAccounstBalance(family as CoinId, assetId, pull)), SYNC_DELAY);
  };
}
