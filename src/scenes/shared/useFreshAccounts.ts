/** Lists a chain's accounts in the address book's state: at once with what is stored, then with what the chain says. */
import type { CoinId } from '@wallet-sdk/coins';
import { useEffect } from 'react';
import { syncBalance } from '@/store/slices/accounts';
import { loadAllAccounts } from '@/store/slices/addressbook';
import { useAppDispatch } from '@/store/store';
import { openAccountsStore } from '@/wallet/accountsStore';

export function useFreshAccounts(family: CoinId, { isShown = true, hideWatchMode = false } = {}) {
  const dispatch = useAppDispatch();
  useEffect(() => {
    if (!isShown) return;
    let isLatest = true;
    const load = () => void (isLatest && dispatch(loadAllAccounts(family, hideWatchMode)));
    load();
    // An account that was never looked at knows nothing of its balance.
    const addresses = openAccountsStore().addresses(family);
    Promise.all(addresses.map((address) => dispatch(syncBalance(address, family, String(family))))).then(load);
    return () => {
      isLatest = false;
    };
  }, [isShown, family, hideWatchMode]);
}
