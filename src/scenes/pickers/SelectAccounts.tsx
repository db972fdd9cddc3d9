/** Chooses one account of a chain, often together with the coin or token that matters. */
import type { CoinId } from '@wallet-sdk/coins';
import { loadAccounts } from '@/store/slices/accounts';
import { changeCurrentAddress, setSelectedAsset } from '@/store/slices/assetControl';
import { loadToSelectAccount, syncAllAccounstBalance } from '@/store/slices/selectAccounts';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { AccountPicker } from './AccountPicker';
import type { SelectAccountsOptions } from './selectAccountsOptions';

interface Props extends SelectAccountsOptions {
  componentId: string;
  goBack: () => void | Promise<void>;
}

const SYNC_DELAY = 300;

/** Stored balances show at once; then the chains are asked. */
function useFamilyLoader() {
  const dispatch = useAppDispatch();
  return (family: number, assetId: string, pull?: boolean) => {
    dispatch(loadToSelectAccount(family as CoinId, assetId));
    setTimeout(() => dispatch(syncAllAccounstBalance(family as CoinId, assetId, pull)), SYNC_DELAY);
  };
}

/** The chosen account, and with another coin that one, too, become the wallet's selection. */
export function SelectAccounts({ onSubmit, ...props }: Props) {
  const dispatch = useAppDispatch();
  const selectedAsset = useAppSelector((state) => state.assetControl.selectedAsset);
  const isLoading = useAppSelector((state) => state.selectAccounts.loading);
  const selectFamily = useFamilyLoader();

  async function selectAddress(address: string, family: number, assetId: string) {
    try {
      if (assetId === selectedAsset.get('id')) await dispatch(changeCurrentAddress(address, family));
      else dispatch(loadAccounts(await dispatch(setSelectedAsset(assetId, address))));
    } catch {
      return false; // Logged where it failed.
    }
    await props.goBack();
    onSubmit?.(address);
    return true;
  }

  return <AccountPicker {...props} isLoading={isLoading} selectFamily={selectFamily} selectAddress={selectAddress} />;
}

/** Tells the choice, and leaves the wallet's selection alone. */
export function SelectAccountsPay({ onSubmit, onCancel, ...props }: Props) {
  const load = useFamilyLoader();

  async function selectAddress(address: string) {
    await props.goBack();
    onSubmit?.(address);
    return true;
  }
  async function goBack() {
    await props.goBack();
    onCancel?.();
  }

  return (
    <AccountPicker
      {...props}
      goBack={goBack}
      isLoading={false}
      selectFamily={(family, assetId) => load(family, assetId)}
      selectAddress={selectAddress}
    />
  );
}
