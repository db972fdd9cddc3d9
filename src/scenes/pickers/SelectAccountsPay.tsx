/** Screen on which the user chooses the account that pays. */
import type { ScreenProps } from '@/navigation/open';
import { AccountPicker } from './AccountPicker';
import type { SelectAccountsOptions } from './selectAccountsOptions';
import { useFamilyLoader } from './useFamilyLoader';

/** Passes the chosen account to `onSubmit`, without changing the selection of the whole wallet. */
export default function SelectAccountsPay({ onSubmit, onCancel, ...props }: SelectAccountsOptions & ScreenProps) {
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
