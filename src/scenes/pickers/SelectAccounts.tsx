/** Screen on which the user chooses an account, and often a coin or token, too. */
import type { CoinId } from '@wallet-sdk/coins';
import type { ScreenProps } from '@/navigation/open';
import { loadAccounts } from '@/store/slices/accounts';
import { changeCurrentAddress, setSelectedAsset } from '@/store/slices/assetControl';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { AccountPicker } from './AccountPicker';
import type { SelectAccountsOptions } from './selectAccountsOptions';
import { useFamilyLoader } from './useFamilyLoader';

/** Account picker that selects the chosen account and asset in the whole app, then calls `onSubmit`. */
export default function SelectAccounts({ onSubmit, ...props }: SelectAccountsOptions & ScreenProps) {
  const dispatch = useAppDispatch();
  const selectedAsset = useAppSelector((state) => state.assetControl.selectedAsset);
  const isLoading = useAppSelector((state) => state.selectAccounts.loading);
  const selectFamily = useFamilyLoader();

  async function selectAddress(address: string, family: CoinId, assetId: string) {
    try {
      if (assetId === selectedAsset.get('id')) await dispatch(changeCurrentAddress(address, family));
      else dispatch(loadAccounts(await dispatch(setSelectedAsset(assetId, address))));
    } catch {
      return false; // The error was logged where it occurred.
    }
    await props.goBack();
    onSubmit?.(address);
    return true;
  }

  return <AccountPicker {...props} isLoading={isLoading} selectFamily={selectFamily} selectAddress={selectAddress} />;
}
