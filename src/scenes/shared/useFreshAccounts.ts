/**
 * Loads the accounts of a chain into the address book's state. First with the stored balances, then again when the
 * balances have been refreshed.
 */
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
    // Fetches the balances, because an account whose balance was never fetched has no stored balance to show.
    const addresses = openAccountsStore().addresses(family);
    void Promise.all(addresses.map((address) => dispatch(syncBalance(address, family, String(family))))).then(load);
    return () => {
      isLatest = false;
    };
  }, [dispatch, isShown, family, hideWatchMode]);
}
